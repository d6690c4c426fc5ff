/*
 * Draws one setting from its entry: title, optional hint, control and, where the entry can be
 * reset, a menu for that. The row keeps no state of its own; the page tells it whether to show the
 * saved tick or the highlight. The `data-setting` attribute and the negative `tabIndex` let the
 * page find the row and focus it when a link leads there.
 */
import { memo, useId } from 'react'
import { ActionMenu } from '@/ui/menus/ActionMenu.tsx'
import { RotateCcw } from '@/ui/icons/icons.tsx'
import { SavedTick } from '@/settings/rows/controls.tsx'
import type { SettingEntry } from '@/settings/rows/settingEntry.ts'
import styles from './SettingRow.module.css'
import { menuTrigger } from '@/ui/menus/menuTrigger.ts'

type SettingRowProps = {
  readonly entry: SettingEntry
  readonly isSaved: boolean
  /** A link has just led here. */
  readonly isPointedAt: boolean
  readonly onTouch: (id: string) => void
}

/**
 * `memo` spares a row only while its props stay identical, so a caller that builds a new entry or
 * `onTouch` each time loses the gain.
 */
export const SettingRow = memo(function SettingRow({
  entry,
  isSaved,
  isPointedAt,
  onTouch,
}: SettingRowProps) {
  const { id, title, desc, control, full, reset } = entry
  const name = useId()
  return (
    <div
      role="group"
      tabIndex={-1}
      aria-labelledby={name}
      className={styles.row}
      data-setting={id}
      data-full={full}
      data-pointed-at={isPointedAt || undefined}
    >
      <div>
        <div className="row">
          <span id={name} className="name">
            {title}
          </span>
          {isSaved && <SavedTick />}
          {reset && (
            <ActionMenu
              label={`More for ${title}`}
              triggerClassName={`${menuTrigger} ${styles.more}`}
              items={[
                {
                  label: 'Reset to default',
                  icon: RotateCcw,
                  // The row reports its id first and then resets, so the page knows which row the
                  // change belongs to.
                  onSelect: () => {
                    onTouch(id)
                    reset()
                  },
                },
              ]}
            />
          )}
        </div>
        {desc && <p className={`hint ${styles.desc}`}>{desc}</p>}
      </div>
      <div className={`row hint ${styles.control}`}>{control}</div>
    </div>
  )
})
