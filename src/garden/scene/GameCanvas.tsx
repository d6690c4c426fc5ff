import { Component, useEffect, useRef, useState, type ReactNode } from 'react'
import { Canvas, type CameraProps, type RootState } from '@react-three/fiber'
import { NeutralToneMapping } from 'three'
import { CameraApiContext, type CameraApi } from './camera/cameraApi.ts'
import { CameraButtons } from './camera/CameraButtons.tsx'
import type { Point } from './camera/cameraView.ts'
import { canDrawScenes } from './canDrawScenes.ts'
import { SceneCapture, type CaptureRef } from './SceneCapture.tsx'
import { SceneStill } from './SceneStill.tsx'
import { disposeShared } from './shapes/shared.ts'
import { softenShadows } from './softShadows.ts'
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
  /** Drawn in place of the scene where there is no 3D; 800 wide and 500 high. */
  readonly scenery?: ReactNode
  readonly children: ReactNode
}

softenShadows()

// Kept after presenting, so that the picture can be read back.
const renderer = { antialias: true, preserveDrawingBuffer: true, toneMapping: NeutralToneMapping }

/** Whatever the scene throws ends in the still picture, and the page around it lives on. */
class SceneBoundary extends Component<{ readonly children: ReactNode; readonly still: ReactNode }> {
  override state = { failed: false }
  static getDerivedStateFromError = () => ({ failed: true })
  override render = () => (this.state.failed ? this.props.still : this.props.children)
}

/** The graphics chip can go away, and mostly comes back by itself. */
function useLostContext(scene: RootState | null): boolean {
  const [isLost, setIsLost] = useState(false)
  useEffect(() => {
    const canvas = scene?.gl.domElement
    if (!canvas) return
    const onLost = () => setIsLost(true)
    const onRestored = () => {
      setIsLost(false)
      scene.invalidate()
    }
    canvas.addEventListener('webglcontextlost', onLost)
    canvas.addEventListener('webglcontextrestored', onRestored)
    return () => {
      canvas.removeEventListener('webglcontextlost', onLost)
      canvas.removeEventListener('webglcontextrestored', onRestored)
    }
  }, [scene])
  return isLost
}

/** Draws a frame only when something has changed or one was asked for with `invalidate`. */
export function GameCanvas(props: GameCanvasProps) {
  const [attempt, setAttempt] = useState(0)
  const still = (
    <SceneStill
      background={props.background}
      scenery={props.scenery}
      onRetry={() => setAttempt(attempt + 1)}
    />
  )
  return (
    <SceneBoundary key={attempt} still={still}>
      <Scene {...props} still={still} />
    </SceneBoundary>
  )
}

function Scene({
  camera,
  background,
  onPointerMissed,
  captureRef,
  children,
  still,
}: GameCanvasProps & { readonly still: ReactNode }) {
  const api = useRef<CameraApi | null>(null)
  // Only the beginning: a later position would replace the camera that the user has moved.
  const [firstCamera] = useState(
    () => ({ fov: 34, near: 0.1, far: 120, ...camera }) as unknown as CameraProps,
  )
  const [canDraw] = useState(canDrawScenes)
  const [scene, setScene] = useState<RootState | null>(null)
  const isLost = useLostContext(scene)
  useEffect(() => disposeShared, [])

  if (!canDraw) return still
  return (
    <CameraApiContext value={api}>
      <div className={styles.stage} onContextMenu={(event) => event.preventDefault()}>
        <Canvas
          frameloop="demand"
          shadows="percentage"
          dpr={[1, 1.5]}
          gl={renderer}
          camera={firstCamera}
          onPointerMissed={onPointerMissed}
          onCreated={setScene}
        >
          <color attach="background" args={[background]} />
          {captureRef && <SceneCapture captureRef={captureRef} />}
          {children}
        </Canvas>
        {isLost ? still : <CameraButtons camera={api} />}
      </div>
    </CameraApiContext>
  )
}
