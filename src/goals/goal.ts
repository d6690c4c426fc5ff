export type GoalStatus = 'active' | 'someday' | 'achieved'

/** A row of `goals`. Rows of a shared goal carry its id in `shared_id`; only the Grove layer writes that column. */
export type Goal = {
  readonly id: string
  readonly title: string
  readonly description: string | null
  readonly category: string | null
  readonly priority: number | null
  /** The target day at 12:00 local time. */
  readonly deadline: string | null
  /** Older rows also hold "completed" or nothing: read it through `goalStatusBucket`. */
  readonly status: string | null
  readonly created_at: string | null
  readonly updated_at: string | null
  readonly why: string | null
  readonly emoji: string | null
  readonly color: string | null
  readonly start_date: string | null
  readonly achieved_at: string | null
  readonly cover: string | null
  /** Vertical focal point of an uploaded cover, 0 to 100. */
  readonly cover_pos: number | null
  readonly shared_id: string | null
}

/** A goal with what its milestones, steps and logbook say of it. */
export type GoalListRow = Goal & {
  /** 0 to 1. */
  readonly progress: number
  readonly total_phases: number
  readonly completed_phases: number
  readonly total_steps: number
  readonly done_steps: number
  readonly last_activity_at: string | null
}

/** A milestone. */
export type GoalPhase = {
  readonly id: string
  readonly goal_id: string
  readonly title: string
  readonly description: string | null
  readonly start_date: string | null
  readonly deadline: string | null
  readonly status: string | null
  readonly order_index: number
  readonly completion_comment: string | null
  readonly created_at: string | null
  readonly updated_at: string | null
  readonly shared_id: string | null
}

/** What the form of a milestone asks for. */
export type MilestoneFields = Pick<GoalPhase, 'title' | 'description' | 'start_date' | 'deadline'>

export type GoalStep = {
  readonly id: string
  readonly goal_id: string
  readonly phase_id: string | null
  readonly title: string
  readonly done: number
  readonly done_at: string | null
  readonly estimate_minutes: number | null
  /** The due day at 17:00 local time. */
  readonly due_at: string | null
  /** Null is me, the empty text is nobody, anything else a partner's Grove user id. */
  readonly assignee_id: string | null
  readonly task_id: string | null
  readonly order_index: number
  readonly created_at: string | null
  readonly updated_at: string | null
  readonly shared_id: string | null
  /** Null is me, else the partner who ticked it. */
  readonly done_by: string | null
}

export type GoalActivityType =
  | 'goal_created'
  | 'milestone_added'
  | 'step_done'
  | 'step_sent'
  | 'milestone_done'
  | 'date_changed'
  | 'goal_achieved'
  | 'goal_reopened'
  | 'goal_someday'
  | 'goal_active'
  | 'note'

export type GoalActivityPayload = {
  readonly title?: string
  readonly note?: string
  readonly deadline?: string | null
  readonly text?: string
}

/** One line of the logbook. Lines of partners can hold types that this version does not know. */
export type GoalActivity = {
  readonly id: string
  readonly goal_id: string
  readonly actor_id: string | null
  readonly type: GoalActivityType | (string & {})
  readonly payload: GoalActivityPayload
  readonly created_at: string
  readonly shared_id: string | null
}

/** What is to be written into the logbook. */
export type LogLine = { readonly type: GoalActivityType; readonly payload?: GoalActivityPayload }

/** Everything that is known of the goals on this PC, one's own and the shared ones. */
export type GoalRows = {
  /** Newest first. An uploaded cover is there by its mark. */
  readonly goals: readonly Goal[]
  /** Those of one goal in their order. */
  readonly milestones: readonly GoalPhase[]
  /** Those of one milestone in their order. */
  readonly steps: readonly GoalStep[]
  /** The logbooks, newest line first. */
  readonly activity: readonly GoalActivity[]
}

type Titled = { readonly title: string }
export type GoalPatch = Partial<Omit<Goal, 'id' | 'created_at' | 'updated_at' | 'shared_id'>>
export type PhasePatch = Partial<
  Omit<GoalPhase, 'id' | 'goal_id' | 'created_at' | 'updated_at' | 'shared_id'>
>
export type StepPatch = Partial<Omit<GoalStep, 'id' | 'goal_id' | 'created_at' | 'updated_at' | 'shared_id'>>

export type NewGoal = Titled &
  Partial<
    Pick<
      Goal,
      | 'description'
      | 'why'
      | 'emoji'
      | 'color'
      | 'start_date'
      | 'deadline'
      | 'category'
      | 'priority'
      | 'status'
    >
  >
export type NewPhase = Titled & { readonly goal_id: string } & Partial<
    Pick<GoalPhase, 'description' | 'start_date' | 'deadline' | 'order_index'>
  >
export type NewStep = Titled & { readonly goal_id: string } & Partial<
    Pick<GoalStep, 'phase_id' | 'estimate_minutes' | 'due_at' | 'assignee_id' | 'order_index'>
  >
