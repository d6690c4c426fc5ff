/*
 * Ties orbit controls to a camera and to a remembered view. At the start it sets the limits,
 * restores a stored view if there is one and pulls the target into the bounds. From then on a
 * `change` event of the controls corrects the target, asks for a frame and puts off the save. The
 * moves of `api` work on the same position and target as the pointer, and a new one ends the one
 * before. Call `stop` at the end, or the listeners stay on the element.
 */
import { MOUSE, TOUCH, Vector3, type Camera } from 'three'
import { OrbitControls } from 'three/examples/jsm/controls/OrbitControls.js'
import { prefersReducedMotion } from '@/garden/shell/prefersReducedMotion.ts'
import type { CameraApi } from './cameraApi.ts'
import { easeOutCubic, resetMove, rotateMove, zoomMove, type CameraMove } from './cameraMoves.ts'
import {
  clampCameraView,
  clampToBounds,
  loadCameraView,
  saveCameraView,
  type CameraLimits,
  type GroundBounds,
  type Point,
} from './cameraView.ts'

const SAVE_DELAY_MS = 400

export type OrbitRigSetup = {
  readonly camera: Camera
  readonly element: HTMLElement
  readonly requestFrame: () => void
  readonly target: Point
  readonly homePos: Point | undefined
  readonly limits: Omit<CameraLimits, 'panPad'>
  readonly bounds: GroundBounds
  readonly enabled: boolean
  readonly persistKey: string | undefined
}

/** Lets the pointer turn, move and zoom the camera until `stop`. */
export function startOrbitRig(setup: OrbitRigSetup): { readonly api: CameraApi; readonly stop: () => void } {
  const { camera, element, requestFrame, limits, bounds, persistKey } = setup
  const controls = new OrbitControls(camera, element)
  controls.target.set(...setup.target)
  controls.enabled = setup.enabled
  controls.enableDamping = false
  controls.screenSpacePanning = false
  controls.panSpeed = 0.9
  controls.minDistance = limits.minDistance
  controls.maxDistance = limits.maxDistance
  controls.minPolarAngle = limits.minPolar
  controls.maxPolarAngle = limits.maxPolar
  controls.mouseButtons = { LEFT: MOUSE.ROTATE, MIDDLE: MOUSE.DOLLY, RIGHT: MOUSE.PAN }
  controls.touches = { ONE: TOUCH.ROTATE, TWO: TOUCH.DOLLY_PAN }

  // Clamped again on loading, as the limits or bounds may differ from those at the time of saving.
  const remembered = clampCameraView(loadCameraView(persistKey), limits, bounds)
  if (remembered) {
    camera.position.set(...remembered.pos)
    controls.target.set(...remembered.target)
  }
  // These are the live vectors, not copies: a move that writes to `aim` moves the camera itself.
  const aim = { position: camera.position, target: controls.target }
  // Cloned, because `camera.position` goes on changing and home must not.
  const home = {
    position: setup.homePos ? new Vector3(...setup.homePos) : camera.position.clone(),
    target: new Vector3(...setup.target),
  }

  let saveTimer = 0
  const save = () => {
    // 0 means that no save is pending; `stop` relies on it.
    saveTimer = 0
    saveCameraView(persistKey, camera.position.toArray(), controls.target.toArray())
  }
  const saveSoon = () => {
    if (!persistKey) return
    window.clearTimeout(saveTimer)
    saveTimer = window.setTimeout(save, SAVE_DELAY_MS)
  }

  /** The camera moves along with a target that is put back, so that the view slides and does not turn. */
  const keepInBounds = () => {
    const [x, , z] = clampToBounds(controls.target.toArray(), bounds)
    // The camera has to shift first, while the old target is still there to measure from. A target
    // put back from x 7 to 5 takes the camera along by -2.
    camera.position.x += x - controls.target.x
    camera.position.z += z - controls.target.z
    controls.target.x = x
    controls.target.z = z
  }
  const onChange = () => {
    keepInBounds()
    requestFrame()
    saveSoon()
  }
  // Done before `onChange` listens, so that merely opening the scene does not store a view.
  keepInBounds()
  controls.update()
  controls.addEventListener('change', onChange)

  let frame = 0
  const stopMove = () => cancelAnimationFrame(frame)
  const start = ({ duration, step }: CameraMove) => {
    stopMove()
    const show = (progress: number) => {
      step(easeOutCubic(progress))
      // Turns the camera towards the target again and applies the limits after the step has moved
      // them.
      controls.update()
      requestFrame()
      // `change` fires only when the controls notice a movement, so the end of a move asks for the
      // save itself.
      if (progress === 1) saveSoon()
    }
    if (prefersReducedMotion()) return show(1)
    const from = performance.now()
    const next = () => {
      // A frame seldom falls exactly on the end. Capping at 1 lets the last step land on its goal
      // and ends the loop.
      const progress = Math.min(1, (performance.now() - from) / duration)
      show(progress)
      if (progress < 1) frame = requestAnimationFrame(next)
    }
    frame = requestAnimationFrame(next)
  }
  // A hand on the view ends a move that is still under way.
  controls.addEventListener('start', stopMove)
  requestFrame()

  return {
    api: {
      rotate: (angle) => start(rotateMove(aim, angle)),
      zoom: (factor) => start(zoomMove(aim, factor, limits.minDistance, limits.maxDistance)),
      reset: () => start(resetMove(aim, home)),
    },
    stop: () => {
      stopMove()
      // Leaving within the delay would lose the last change, so a pending save is written now.
      if (saveTimer) {
        window.clearTimeout(saveTimer)
        save()
      }
      controls.dispose()
    },
  }
}
