import type { KeyboardEvent } from 'react'
import { savedOrTold } from '@/ui/toasts/savedOrTold.ts'
import { watchUnsaved } from './autosave.ts'
import { windowState } from './windowState.ts'

type SentLine = { readonly text: string; readonly isSaved: Promise<boolean> }

type Held = {
  readonly text: string
  /** What Enter has taken out of the field and the disk doesn't have yet. */
  readonly sent: readonly SentLine[]
  /** What could not be saved, as it came back to the beginning of the text; until the field is empty. */
  readonly refused: string
}

/**
 * As in `savedOrTold`; it runs on when its screen has gone. Who answers false at once, not with a promise, doesn't take the
 * line yet, and it stays in its field.
 */
type SaveLine = (text: string, withShift: boolean) => unknown

export type Line = {
  readonly text: string
  readonly setText: (text: string) => void
  readonly isRefused: boolean
  /** All that was typed here and is not on the disk. */
  readonly unsaved: string
  /** Saves the line as Enter does. Answers whether everything that was sent from here is on the disk. */
  readonly send: (withShift?: boolean) => Promise<boolean>
  readonly onKeyDown: (event: KeyboardEvent) => void
}

const nothing: Held = { text: '', sent: [], refused: '' }

/** The blank keeps the next letter from its last word. */
function withBack({ text, refused, ...held }: Held, line: string): Held {
  const before = text.startsWith(refused) ? refused : ''
  const back = `${before}${line} `
  return { ...held, text: back + text.slice(before.length).trimStart(), refused: back }
}

/**
 * A field in which every line ends with Enter. The line leaves it at once, so that the next one can be typed. One that
 * could not be saved is told, and comes back before what was typed since. All of this outlives the screen, like a
 * `windowState`. `about` tells several fields of a kind apart, such as those of two notes.
 */
export function lineField() {
  const useAll = windowState<Readonly<Partial<Record<string, Held>>>>({})
  const heldIn = (about: string): Held => useAll.get()[about] ?? nothing
  const change = (about: string, fields: Partial<Held>) =>
    useAll.change((all) => ({ ...all, [about]: { ...(all[about] ?? nothing), ...fields } }))

  function end(line: SentLine, isSaved: boolean): void {
    // Its field may have moved meanwhile, or have gone with the data of its user.
    const place = Object.entries(useAll.get()).find(([, held]) => held?.sent.includes(line))
    if (!place?.[1]) return
    const [about, held] = place
    const rest = { ...held, sent: held.sent.filter((one) => one !== line) }
    change(about, isSaved ? rest : withBack(rest, line.text))
  }

  async function send(about: string, save: (text: string) => unknown): Promise<boolean> {
    const text = heldIn(about).text.trim()
    if (text) {
      let isTaken = true
      const saving = savedOrTold(() => {
        const answer = save(text)
        isTaken = answer !== false
        return answer
      })
      if (!isTaken) return false
      const ended = saving.then((isSaved) => {
        end(line, isSaved)
        return isSaved
      })
      const line: SentLine = { text, isSaved: ended }
      change(about, { text: '', refused: '', sent: [...heldIn(about).sent, line] })
    }
    const answers = await Promise.all(heldIn(about).sent.map((line) => line.isSaved))
    return answers.every(Boolean)
  }

  const waiting = {
    get size() {
      return Object.values(useAll.get()).filter((held) => held?.refused || held?.sent.length).length
    },
  }
  watchUnsaved(waiting, () => useAll.change({}))

  function useLine(save: SaveLine, about = ''): Line {
    const { text, sent, refused } = useAll()[0][about] ?? nothing
    const sendThis = (withShift = false) => send(about, (line) => save(line, withShift))
    return {
      text,
      setText: (next) => change(about, { text: next, refused: next.trim() && refused }),
      isRefused: refused !== '',
      unsaved: [...sent.map((line) => line.text), text].join(' ').trimStart(),
      send: sendThis,
      onKeyDown(event) {
        if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
        event.preventDefault()
        if (!event.repeat) void sendThis(event.shiftKey)
      },
    }
  }

  const move = (from: string, to: string) =>
    useAll.change(({ [from]: moved, ...all }) => (moved ? { ...all, [to]: moved } : all))
  return Object.assign(useLine, { move })
}
