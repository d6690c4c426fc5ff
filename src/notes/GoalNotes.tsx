/*
 * Lists the notes linked to one goal and lets the user start another that is linked from the
 * moment it is created. The rows come from a store made for that goal; pressing a row, or creating
 * a note, leads to the notes page through its `?note=` address.
 */
import { useMemo } from 'react'
import { useNavigate } from 'react-router-dom'
import { useStore } from 'zustand'
import { LinkedRows } from '@/goals/side/LinkedRows.tsx'
import { createRowStore } from '@/store/rowStore.ts'
import { useRows } from '@/store/useRows.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { EmojiIcon } from '@/ui/icons/EmojiIcon.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { notesService } from './notesService.ts'

/**
 * Makes a new store on each call, so the caller has to hold on to the result between renders.
 */
const notesOf = (goalId: string) =>
  createRowStore({
    tables: ['notes', 'note_links'],
    read: async () => ({ notes: await notesService.notesFor('goal', goalId) }),
    empty: { notes: [] },
  })

/** The notes that were written for a goal, beside its road. */
export function GoalNotes({ goal }: { readonly goal: { readonly id: string; readonly title: string } }) {
  const navigate = useNavigate()
  // Without the memo each render would start over with an empty store. Another goal id makes
  // another store.
  const store = useMemo(() => notesOf(goal.id), [goal.id])
  const notes = useRows(store, (rows) => rows.notes)
  const { loading, error } = useStore(store.state)
  const { run } = useInFlight()
  const showToast = useToast()?.showToast

  const open = (id: string) => void navigate(`/notes?note=${id}`)
  const create = () =>
    void run(async () => {
      try {
        // The goal "Run 10 km" gives a note called "Run 10 km: notes".
        const title = `${goal.title}: notes`
        // Navigation needs the id that comes back, so it happens only once the note exists. On
        // failure the user stays on this screen and is told so.
        open(await notesService.createLinked({ title, content: '', targetType: 'goal', targetId: goal.id }))
      } catch (error) {
        console.error('A note for a goal was not created:', error)
        showToast?.('Could not create the note. Please try again.', 'error')
      }
    })

  return (
    <LinkedRows
      title="Notes"
      empty="Research, ideas and meeting notes for this goal live here."
      loading={loading}
      error={error}
      rows={notes.map(({ id, title }) => ({
        id,
        icon: <EmojiIcon e="📝" size={16} />,
        name: title || 'Untitled',
      }))}
      onOpen={open}
      action={{ label: 'New note for this goal', onClick: create }}
    />
  )
}
