import { Component, useEffect, useRef, useState, type ReactNode } from 'react'
import { Canvas, type CameraProps } from '@react-three/fiber'
import { NeutralToneMapping } from 'three'
import { CameraApiContext, type CameraApi } from './camera/cameraApi.ts'
import { CameraButtons } from './camera/CameraButtons.tsx'
import type { Point } from './camera/cameraView.ts'
import { canDrawScenes } from './canDrawScenes.ts'
import { SceneCapture, type CaptureRef } from './SceneCapture.tsx'
import { SceneStill } from './SceneStill.tsx'
import { disposeShared } from './shapes/shared.ts'
import styles from './GameCanvas.module.css'

type GameCanvasProps = {
  readonly camera: {
    readonly position: Point
    readonly fov?: number
    readonly near?: number
    readonly far?: number
  }
  readonly background: string
  /** A click that hit nothing which answers to the pointer. */
  readonly onPointerMissed?: (event: MouseEvent) => void
  readonly captureRef?: CaptureRef
  /** Drawn in place of the scene where there is no 3D. */
  readonly scenery?: ReactNode
  readonly children: ReactNode
}

// Kept after presenting, so that the picture can be read back.
const renderer = { antialias: true, preserveDrawingBuffer: true, toneMapping: NeutralToneMapping }

/** Whatever the scene throws ends in the still picture, and the page around it lives on. */
class SceneBoundary extends Component<{ readonly children: ReactNode; readonly still: ReactNode }> {
  override state = { failed: false }
  static getDerivedStateFromError = () => ({ failed: true })
  override render = () => (this.state.failed ? this.props.still : this.props.children)
}

/** Draws a frame only when something has changed or one was asked for with `invalidate`. */
export function GameCanvas({
  camera,
  background,
  onPointerMissed,
  captureRef,
  scenery,
  children,
}: GameCanvasProps) {
  const api = useRef<CameraApi | null>(null)
  // Only the beginning: a later position would replace the camera that the user has moved.
  const [firstCamera] = useState(
    () => ({ fov: 34, near: 0.1, far: 120, ...camera }) as unknown as CameraProps,
  )
  const [canDraw] = useState(canDrawScenes)
  const [isLost, setIsLost] = useState(false)
  const [canvas, setCanvas] = useState<HTMLCanvasElement | null>(null)
  useEffect(() => disposeShared, [])
  useEffect(() => {
    if (!canvas) return
    const onLost = () => setIsLost(true)
    const onRestored = () => setIsLost(false)
    canvas.addEventListener('webglcontextlost', onLost)
    canvas.addEventListener('webglcontextrestored', onRestored)
    return () => {
      canvas.removeEventListener('webglcontextlost', onLost)
      canvas.removeEventListener('webglcontextrestored', onRestored)
    }
  }, [canvas])

  const still = <SceneStill background={background} scenery={scenery} />
  if (!canDraw) return still
  return (
    <SceneBoundary still={still}>
      <CameraApiContext value={api}>
        <div className={styles.stage} onContextMenu={(event) => event.preventDefault()}>
          <Canvas
            frameloop="demand"
            shadows="percentage"
            dpr={[1, 1.5]}
            gl={renderer}
            camera={firstCamera}
            onPointerMissed={onPointerMissed}
            onCreated={({ gl }) => setCanvas(gl.domElement)}
          >
            <color attach="background" args={[background]} />
            {captureRef && <SceneCapture captureRef={captureRef} />}
            {children}
          </Canvas>
          {isLost ? still : <CameraButtons camera={api} />}
        </div>
      </CameraApiContext>
    </SceneBoundary>
  )
}
