/*
 * Draws a button for each camera action, and looks up the camera only at the click, so that a rig
 * mounted later is found and a click without one does nothing.
 */
import { IconButton } from '@/ui/controls/Button.tsx'
import { cameraActions } from './cameraActions.ts'
import type { CameraApiRef } from './cameraApi.ts'
import styles from './CameraButtons.module.css'

export const CameraButtons = ({ camera }: { readonly camera: CameraApiRef }) => (
  <div role="group" aria-label="Camera" className={styles.buttons}>
    {cameraActions.map(({ id, label, icon, keys, run }) => (
      <IconButton
        key={id}
        label={label}
        icon={icon}
        keys={keys.slice(0, 1)}
        tooltipSide="top"
        onClick={() => camera.current && run(camera.current)}
      />
    ))}
  </div>
)
