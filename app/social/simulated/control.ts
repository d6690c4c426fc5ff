import {
  idOf,
  isoNow,
  SEED,
  type CallLog,
  type GoalRow,
  type Item,
  type Person,
  type World,
} from './world.ts'

type Args = Readonly<Record<string, unknown>>

/** What whoever runs the simulation may ask of the world. */
export type FakeCommand = {
  readonly reset?: boolean
  readonly offline?: boolean
  readonly clearCalls?: boolean
  readonly codeOf?: string
  readonly me?: boolean
  readonly calls?: boolean
  readonly leaves?: boolean
  readonly snapshotOf?: string
  readonly shared?: boolean
  readonly setSnapshot?: { readonly who: string; readonly data: unknown }
  /** Another name or another line about themselves. */
  readonly setCard?: { readonly who: string; readonly card: Partial<Person> }
  readonly actAs?: string
  readonly do?: string
  readonly args?: Args
}

type Refusal = { readonly ok: false; readonly error: string }
const no = (error: string): Refusal => ({ ok: false, error })
const text = (value: unknown, otherwise = ''): string => String(value || otherwise)

export function createControl(world: World, calls: CallLog, getUserId: () => string | null) {
  const resting = () => ({ ok: true, offline: world.offline })
  const idOfKey = (key: unknown, me: string): string => (key === 'me' ? me : idOf(String(key)))

  function question(command: FakeCommand): object | null {
    const me = getUserId() ?? ''
    const { codeOf, snapshotOf, setSnapshot, setCard } = command
    if (codeOf) {
      const seed = Object.hasOwn(SEED, codeOf) ? SEED[codeOf as keyof typeof SEED] : undefined
      return { code: seed?.code ?? world.people.get(codeOf)?.code ?? null }
    }
    if (command.me) return { me: structuredClone(world.people.get(me) ?? null) }
    if (command.calls) return { calls: structuredClone(calls) }
    if (command.leaves)
      return {
        leaves: world.leaves.map(({ id, from, to, kind, target_id, word, seen_at }) => ({
          id,
          from,
          to,
          kind,
          targetId: target_id,
          word,
          seen: seen_at !== null,
        })),
      }
    if (snapshotOf) return { snapshot: world.snapshots.get(idOfKey(snapshotOf, me)) ?? null }
    if (command.shared) {
      const { items, members, checkins, goalRows } = world
      return structuredClone({ items: [...items.values()], members, checkins, ...goalRows })
    }
    if (setSnapshot) {
      world.publish(idOf(setSnapshot.who), setSnapshot.data)
      return {}
    }
    if (setCard) {
      const person = world.people.get(idOf(setCard.who))
      if (person) Object.assign(person, setCard.card)
      return {}
    }
    return null
  }

  /** An item that the actor has just made, with an invitation for me. */
  function invite(actor: string, me: string, item: Pick<Item, 'id' | 'kind' | 'title' | 'data'>): void {
    const now = isoNow()
    world.items.set(item.id, {
      ...item,
      owner_id: actor,
      created_at: now,
      updated_at: now,
      deleted_at: null,
      synced_at: world.stamp(),
    })
    world.members = world.members.filter(({ item_id }) => item_id !== item.id)
    const common = { item_id: item.id, updated_at: now }
    world.members.push(
      {
        ...common,
        user_id: actor,
        role: 'owner',
        status: 'active',
        invited_by: null,
        joined_at: now,
        synced_at: world.stamp(),
      },
      {
        ...common,
        user_id: me,
        role: 'member',
        status: 'invited',
        invited_by: actor,
        joined_at: null,
        synced_at: world.stamp(),
      },
    )
  }

  function stepRow(actor: string, itemId: string, given: Args, order: number, updated_at: string): GoalRow {
    return {
      id: text(given['id']),
      item_id: itemId,
      phase_id: given['phaseId'] ?? null,
      title: text(given['title']),
      done: 0,
      done_at: null,
      done_by: null,
      estimate_minutes: 15,
      due_at: null,
      assignee_id: null,
      order_index: order,
      created_at: isoNow(),
      updated_at,
      updated_by: actor,
      deleted_at: null,
      synced_at: world.stamp(),
    }
  }

  function goalInvite(actor: string, me: string, args: Args): object {
    const itemId = text(args['itemId'], `fake-goal-${actor}-${world.items.size + 1}`.padEnd(12, 'x'))
    const data = {
      description: 'A year of reading',
      why: 'Slow evenings',
      emoji: '📚',
      color: 'teal',
      status: 'active',
      ...(args['data'] as Args | undefined),
    }
    invite(actor, me, { id: itemId, kind: 'goal', title: text(args['title'], 'Read 12 books'), data })
    const given = (name: string) => (args[name] ?? []) as readonly Args[]
    for (const [order, { id, title }] of given('phases').entries())
      world.goalRows.goal_phases.push({
        id: text(id),
        item_id: itemId,
        title: text(title),
        description: '',
        start_date: null,
        deadline: null,
        status: 'pending',
        order_index: order,
        is_completed: 0,
        completion_comment: null,
        created_at: isoNow(),
        updated_at: world.stamp(),
        updated_by: actor,
        deleted_at: null,
        synced_at: world.stamp(),
      })
    for (const [order, step] of given('steps').entries())
      world.goalRows.goal_steps.push(stepRow(actor, itemId, step, order, world.stamp()))
    return { ok: true, itemId }
  }

  /** What an active member does to the goal. Answers nothing when all went well. */
  function change(
    actor: string,
    me: string,
    action: string,
    itemId: string,
    args: Args,
  ): Refusal | undefined {
    const item = world.items.get(itemId)
    const member = world.member(itemId, actor)
    if (!item || member?.status !== 'active') return no('not_a_member')
    const at = world.stamp()
    const touched = { updated_at: at, updated_by: actor }
    const steps = world.goalRows.goal_steps
    const step = steps.find((row) => row.id === args['stepId'] && row.item_id === itemId)
    const setStep = (changes: Args): Refusal | undefined => {
      if (!step) return no('no such step')
      Object.assign(step, changes, touched, { synced_at: world.stamp() })
      return undefined
    }
    switch (action) {
      case 'tickStep': {
        const done = args['done'] !== false
        return setStep({ done: done ? 1 : 0, done_at: done ? at : null, done_by: done ? actor : null })
      }
      case 'editStep': {
        const { title, assignee } = args
        return setStep({
          ...(title !== undefined && { title }),
          ...(assignee !== undefined && { assignee_id: assignee === '' ? null : idOfKey(assignee, me) }),
        })
      }
      case 'deleteStep':
        return setStep({ deleted_at: at })
      case 'addStep':
        steps.push({ ...stepRow(actor, itemId, args, steps.length, at), created_at: at })
        return undefined
      case 'note': {
        const lines = world.goalRows.goal_activity
        lines.push({
          id: text(args['id'], `act-${actor}-${lines.length + 1}`),
          item_id: itemId,
          actor_id: actor,
          type: 'note',
          payload: { text: text(args['text']) },
          created_at: at,
          synced_at: world.stamp(),
        })
        return undefined
      }
      case 'editGoal':
        Object.assign(item, {
          title: text(args['title'], item.title),
          data: { ...(item.data as Args), ...(args['data'] as Args | undefined) },
          updated_at: at,
          synced_at: world.stamp(),
        })
        return undefined
      default: {
        if (member.role !== 'owner') return no('not_allowed')
        const removed = world.member(itemId, idOfKey(args['who'] ?? 'me', me))
        if (removed) world.touch(removed, { status: 'removed' })
        return undefined
      }
    }
  }

  function checkin(actor: string, itemId: string, args: Args): Refusal | undefined {
    if (!world.isActive(itemId, actor)) return no('not_a_member')
    const day = text(args['day'])
    const kind = args['kind'] as 'done' | 'more' | 'rest' | undefined
    const known = world.checkins.find(
      (one) => one.item_id === itemId && one.user_id === actor && one.day === day,
    )
    const row = {
      item_id: itemId,
      user_id: actor,
      day,
      kind: kind ?? known?.kind ?? 'done',
      updated_at: world.stamp(),
      deleted_at: kind ? null : isoNow(),
      synced_at: world.stamp(),
    }
    if (known) Object.assign(known, row)
    else world.checkins.push(row)
    return undefined
  }

  function act(actor: string, action: string, args: Args): object | undefined {
    const me = getUserId()
    if (!me || !world.people.has(actor)) return no('unknown actor or no user')
    const card = world.people.get(me)
    const itemId = text(args['itemId'])
    switch (action) {
      case 'follow': {
        if (!card) return no('needs_profile')
        if (world.follow(actor, me)) return undefined
        const status = card.approve_followers ? 'pending' : 'accepted'
        const now = isoNow()
        const accepted_at = status === 'accepted' ? now : null
        world.follows.push({ follower: actor, followee: me, status, created_at: now, accepted_at })
        return undefined
      }
      case 'accept': {
        const request = world.follow(me, actor)
        if (request?.status === 'pending')
          Object.assign(request, { status: 'accepted', accepted_at: isoNow() })
        return undefined
      }
      case 'find':
        return { ok: true, found: Boolean(card?.findable) && !world.isBlocked(actor, me) }
      case 'unfollow':
        world.follows = world.follows.filter((one) => one !== world.follow(actor, me))
        return undefined
      case 'leaf':
        if (!world.isAccepted(me, actor) && !world.isAccepted(actor, me)) return no('not_allowed')
        if (card?.leaves_from !== 'grove') return { ok: true, delivered: false }
        world.leaves.push({
          id: world.nextLeafId(),
          from: actor,
          to: me,
          kind: text(args['kind'], 'profile'),
          target_id: text(args['targetId'], 'me'),
          word: text(args['word'], 'nice'),
          created_at: isoNow(),
          seen_at: null,
        })
        return undefined
      case 'invite':
      case 'goalInvite': {
        if (!card) return no('needs_profile')
        if (!world.areFriends(actor, me)) return no('not_allowed')
        if (action === 'goalInvite') return goalInvite(actor, me, args)
        const id = text(itemId, `fake-habit-${actor}-${world.items.size + 1}`.padEnd(12, 'x'))
        const tiny = text(args['tiny'], 'Read 1 page')
        const data = { tiny, emoji: '📚', color: 'teal', scheduleType: 'daily' }
        invite(actor, me, { id, kind: 'habit', title: text(args['title'], 'Read'), data })
        return { ok: true, itemId: id }
      }
      case 'tickStep':
      case 'editStep':
      case 'addStep':
      case 'deleteStep':
      case 'note':
      case 'editGoal':
      case 'removeMember':
        return change(actor, me, action, itemId, args)
      case 'acceptInvite': {
        const member = world.member(itemId, actor)
        if (member?.status === 'invited') world.touch(member, { status: 'active', joined_at: isoNow() })
        return undefined
      }
      case 'checkin':
        return checkin(actor, itemId, args)
      case 'leave': {
        const member = world.member(itemId, actor)
        if (member?.status === 'active') world.leaveItem(member)
        return undefined
      }
      case 'endShare': {
        const item = world.items.get(itemId)
        if (item?.owner_id === actor) world.endItem(item)
        return undefined
      }
      default:
        return no(`unsupported: ${action}`)
    }
  }

  return (command: FakeCommand = {}): object => {
    if (command.reset) world.reset()
    if (typeof command.offline === 'boolean') world.offline = command.offline
    if (command.clearCalls) calls.length = 0
    const answer = question(command)
    if (answer) return { ok: true, ...answer }
    const done = command.actAs && act(idOf(command.actAs), text(command.do), command.args ?? {})
    return done || resting()
  }
}
