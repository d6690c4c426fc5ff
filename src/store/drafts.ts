import { restoreService, type CapturedRows } from './restoreService.ts'
import type { Draft, Lists, RowStore } from './rowStore.ts'
import { changeWithUndo, type TakeBacks } from './takeBack.ts'

/** How the usual changes of a list look before they are on disk. */

type WithId = { readonly id: string }
type ListOf<Name extends string, Row> = { readonly [name in Name]: readonly Row[] }

export const withRow =
  <Name extends string, Row extends WithId>(list: Name, row: Row) =>
  <Rows extends ListOf<Name, Row>>(rows: Rows): Rows => ({
    ...rows,
    [list]: [row, ...rows[list].filter(({ id }) => id !== row.id)],
  })

export const withFields =
  <Name extends string, Fields extends object>(list: Name, ids: readonly string[], fields: Fields) =>
  <Rows extends ListOf<Name, WithId & { readonly [Field in keyof Fields]?: unknown }>>(rows: Rows): Rows => ({
    ...rows,
    [list]: rows[list].map((row) => (ids.includes(row.id) ? { ...row, ...fields } : row)),
  })

export const withoutRows =
  <Name extends string>(list: Name, ids: readonly string[]) =>
  <Rows extends ListOf<Name, WithId>>(rows: Rows): Rows => ({
    ...rows,
    [list]: rows[list].filter(({ id }) => !ids.includes(id)),
  })

/** Deletes rows at once and offers them back, as they were when their turn to go had come. */
export function removeRows<Rows extends Lists>(
  store: {
    readonly change: (draft: Draft<Rows>, write: () => Promise<unknown>) => Promise<unknown>
    readonly reload: RowStore<Rows>['reload']
  },
  {
    draft,
    capture,
    remove,
    restore = restoreService.restoreRows,
    message,
    takeBacks,
  }: {
    readonly draft: Draft<Rows>
    readonly capture: () => Promise<CapturedRows>
    readonly remove: () => Promise<unknown>
    readonly restore?: (captured: CapturedRows) => Promise<unknown>
    readonly message: string
    readonly takeBacks?: TakeBacks
  },
): Promise<true> {
  let captured: CapturedRows = []
  return changeWithUndo({
    message,
    takeBacks,
    change: () =>
      store.change(draft, async () => {
        captured = await capture()
        await remove()
      }),
    restore: async () => {
      await restore(captured)
      await store.reload()
    },
  })
}
