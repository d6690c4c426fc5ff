import { clampInto, menuMargin, type Rect, type Size } from '../menus/placement.ts'

const gap = 6

export type PickerPlace = { readonly left: number; readonly top: number; readonly centred: boolean }

/** Below its trigger, else above, to the right or to the left; where nothing fits, in the middle of the dialog. */
export function placePicker(trigger: Rect, box: Size, room: Size, dialog: Rect | null): PickerPlace {
  const across = clampInto(trigger.left, box.width, room.width)
  const beside = clampInto(trigger.top, box.height, room.height)
  const below = trigger.bottom + gap
  const above = trigger.top - gap - box.height
  const right = trigger.right + gap
  const left = trigger.left - gap - box.width

  if (below + box.height <= room.height - menuMargin) return { left: across, top: below, centred: false }
  if (above >= menuMargin) return { left: across, top: above, centred: false }
  if (box.height <= room.height - 2 * menuMargin) {
    if (right + box.width <= room.width - menuMargin) return { left: right, top: beside, centred: false }
    if (left >= menuMargin) return { left, top: beside, centred: false }
  }
  const around = dialog ?? { left: 0, top: 0, right: room.width, bottom: room.height }
  return {
    left: clampInto((around.left + around.right - box.width) / 2, box.width, room.width),
    top: clampInto((around.top + around.bottom - box.height) / 2, box.height, room.height),
    centred: true,
  }
}
