/*
 * Form that creates a task and links it to the note. Its fields live in a window state outside the
 * component, so a draft survives the popover being closed and is found again for the same note and
 * starting title. Creating settles the estimate first, then the category, and only then adds the
 * task together with its link. The draft is cleared on success or Cancel.
 */
import { useState } from 'react'
import { defaultIconForCategory } from '@/tasks/categories/categories.ts'
import { categoryList } from '@/tasks/categories/categoryList.ts'
import { CategoryChooser } from '@/tasks/categories/CategoryChooser.tsx'
import { useCategories } from '@/tasks/categories/useCategories.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { windowState } from '@/store/windowState.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { ArrowLeft } from '@/ui/icons/icons.tsx'
import {
  DateTimePicker,
  EstimatePicker,
  resolveEstimateMinutes,
  type EstimateChoice,
} from '@/ui/pickers/index.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { Note } from '../note.ts'
import { notesService } from '../notesService.ts'
import styles from './popovers.module.css'

type NewLinkedTaskProps = {
  readonly note: Note
  readonly initialTitle: string
  readonly onBack: () => void
}

/**
 * A title of 32 characters stays whole; one of 33 keeps its first 31 and gets an ellipsis, which
 * makes 32 again.
 */
const shortTitle = (title: string) => (title.length > 32 ? `${title.slice(0, 31)}…` : title)

/**
 * An empty `category` means that none was picked, and the form then falls back to the first one in
 * the list.
 */
const emptyTask = { category: '', newCategory: '', due: '', customMinutes: '20' }
/**
 * A null `estimate` means the question is still unanswered, and `create` does not go on without an
 * answer.
 */
type TaskForm = typeof emptyTask & { readonly title: string; readonly estimate: EstimateChoice | null }

/** A press beside the popover, on the text that the task is about, gives nothing up. */
const useKept = windowState<{ noteId: string; over: string; form: TaskForm } | null>(null)

export function NewLinkedTask({ note, initialTitle, onBack }: NewLinkedTaskProps) {
  const addTask = useTasks((value) => value.addTask)
  const toast = useToast()
  const { categories } = useCategories(useTasks((value) => value.tasks))
  const [kept, setKept] = useKept()
  // A draft counts only for the same note and the same starting text. After another selection the
  // form starts afresh, and the first change to it replaces the older draft.
  const isSameTask = kept?.noteId === note.id && kept.over === initialTitle
  const form: TaskForm = isSameTask ? kept.form : { ...emptyTask, title: initialTitle, estimate: null }
  // Merges into the form of this render. Two calls in one handler would both start from the same
  // form and the second would undo the first, so fields that change together go into one call.
  const change = (fields: Partial<TaskForm>) =>
    setKept({ noteId: note.id, over: initialTitle, form: { ...form, ...fields } })
  const { title, newCategory, due, estimate, customMinutes } = form
  const category = form.category || (categories[0]?.name ?? '')
  const [asksEstimate, setAsksEstimate] = useState(false)
  const { run, isBusy } = useInFlight()
  // A name typed into the new category field is enough; it need not have been added first.
  const canCreate = title.trim() !== '' && (category !== '' || newCategory.trim() !== '')

  // Cancel and a successful creation come through here. Back calls `onBack` directly and so keeps
  // the draft.
  const end = () => {
    setKept(null)
    onBack()
  }

  /** Answers the chosen one: the one just typed, or nothing when that could not be kept. */
  const addCategory = (): string => {
    const name = newCategory.trim()
    // With nothing typed, the category already in effect is the answer.
    if (!name) return category
    // Case is ignored: typing "work" when "Work" exists picks "Work" and adds nothing.
    const known = categories.find((entry) => entry.name.toLowerCase() === name.toLowerCase())
    if (!known && !categoryList.add({ name, icon: defaultIconForCategory(name) })) return ''
    // Choosing the category and emptying the field is one change, since a second would overwrite
    // the first.
    change({ category: known?.name ?? name, newCategory: '' })
    return known?.name ?? name
  }

  const create = async () => {
    // Enter in the title field gets here without passing the disabled button, so the check is
    // repeated.
    if (!canCreate) return
    // The first try without an estimate only brings up the hint. This stands before `addCategory`,
    // so that no category is added for a task that is not being created yet.
    if (estimate === null) {
      setAsksEstimate(true)
      return
    }
    // The returned name has to be used, because `category` in this closure still holds the value
    // from before the change.
    const chosen = addCategory()
    if (!chosen) return
    const fields = {
      title: title.trim(),
      category: chosen,
      due_at: due ? new Date(due).toISOString() : null,
      estimated_minutes: resolveEstimateMinutes(estimate, customMinutes),
      focus_date: null,
      is_today_focus: 0,
    }
    try {
      // The link needs the id of the new task, so it is handed over as a function of the task.
      await addTask(fields, (task) => [notesService.linkStatement(note.id, 'task', task.id)])
      toast?.showToast(`Task created and linked: ${shortTitle(fields.title)}`, 'success')
      // Reached only after the task was added. On failure the draft stays, and the user can try
      // again without typing it anew.
      end()
    } catch {
      toast?.showToast('Could not create the task. Please try again.', 'error')
    }
  }

  return (
    <>
      <div className={styles.head}>
        <Button size="sm" variant="quiet" icon={ArrowLeft} onClick={onBack}>
          Back
        </Button>
      </div>
      <TextInput
        autoFocus
        maxLength={160}
        placeholder="What is the task?"
        aria-label="What is the task?"
        value={title}
        onChange={(next) => change({ title: next })}
        onKeyDown={(event) => {
          // Enter during input method composition confirms the characters being composed and must
          // not create the task.
          if (event.key === 'Enter' && !event.nativeEvent.isComposing) void run(create)
        }}
      />
      <span className="caption">Category</span>
      {categories.length > 0 && (
        <CategoryChooser
          categories={categories}
          value={category}
          onChange={(next) => change({ category: next })}
          iconSize={16}
        />
      )}
      <div className={styles.line}>
        <TextInput
          size="sm"
          maxLength={30}
          placeholder={categories.length > 0 ? 'Or a new category' : 'Name a category first'}
          aria-label="New category"
          value={newCategory}
          onChange={(next) => change({ newCategory: next })}
          onKeyDown={(event) => {
            // Enter in this field adds the category only; the task is not created by it.
            if (event.key === 'Enter' && !event.nativeEvent.isComposing) addCategory()
          }}
        />
        <Button size="sm" disabled={!newCategory.trim()} onClick={addCategory}>
          Add
        </Button>
      </div>
      <span className="caption">Due</span>
      <DateTimePicker value={due} placeholder="No due date" onChange={(next) => change({ due: next })} />
      <EstimatePicker
        choice={estimate}
        customMinutes={customMinutes}
        showHint={asksEstimate}
        onChoose={(choice) => {
          change({ estimate: choice })
          setAsksEstimate(false)
        }}
        onCustomChange={(next) => change({ customMinutes: next })}
      />
      <div className={styles.foot}>
        <Button size="sm" onClick={end}>
          Cancel
        </Button>
        <Button
          size="sm"
          variant="primary"
          disabled={!canCreate}
          busy={isBusy()}
          onClick={() => void run(create)}
        >
          {isBusy() ? 'Creating…' : 'Create and link'}
        </Button>
      </div>
    </>
  )
}
