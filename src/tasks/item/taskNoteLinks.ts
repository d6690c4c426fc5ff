import { useSyncExternalStore } from 'react'
import { notesService } from '@/notes/notesService.ts'
import { onNotesChanged } from '@/platform/shell.ts'

export type TaskNote = { readonly id: string; readonly title: string }

const noNotes: readonly TaskNote[] = []

/** Which notes belong to which task: one map for every badge of the page, read once and not once per task. */
function createTaskNoteLinksStore() {
  let links: ReadonlyMap<string, readonly TaskNote[]> = new Map()
  let isLoading = false
  let stopListening: (() => void) | undefined
  const listeners = new Set<() => void>()

  async function load(): Promise<void> {
    if (isLoading) return
    isLoading = true
    try {
      const loaded = new Map<string, TaskNote[]>()
      for (const { task_id, note_id, title } of await notesService.taskLinks()) {
        const note = { id: note_id, title: title || 'Untitled' }
        const notes = loaded.get(task_id)
        if (notes) notes.push(note)
        else loaded.set(task_id, [note])
      }
      links = loaded
      for (const listener of listeners) listener()
    } catch {
      // The badges stay as they were.
    } finally {
      isLoading = false
    }
  }

  return {
    notesOf: (taskId: string) => links.get(taskId) ?? noNotes,
    subscribe(listener: () => void): () => void {
      if (listeners.size === 0) {
        stopListening = onNotesChanged(() => void load())
        void load()
      }
      listeners.add(listener)
      return () => {
        listeners.delete(listener)
        if (listeners.size === 0) stopListening?.()
      }
    },
  }
}

export const taskNoteLinksStore = createTaskNoteLinksStore()

export const useTaskNoteLinks = (taskId: string): readonly TaskNote[] =>
  useSyncExternalStore(taskNoteLinksStore.subscribe, () => taskNoteLinksStore.notesOf(taskId))
