import { createContext, useContext, useEffect, useState, type ReactNode } from 'react'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import { createStore, type StoreApi } from 'zustand/vanilla'

/** What one feature offers to all screens of a window: its rows as they are shown, and what can be done to them. */
export type FeatureStore<Value> = {
  readonly value: Pick<StoreApi<Value>, 'getState' | 'getInitialState' | 'subscribe'>
  /** Keeps the value up to date until the answer is called. */
  readonly open: () => () => void
}

type UseFeature<Value> = {
  /** Draws the component again only when what it selects changes, or a member of the selected list or object. */
  <T>(select: (value: Value) => T): T
  (): Value
}

const everything = <Value,>(value: Value) => value
const nothing = createStore<unknown>(() => undefined)

/**
 * The provider of a feature, its hook, and a reader for what runs later. A provider that is given no store makes one of its own. Outside the provider,
 * as in the small windows, the hook answers nothing and must not be given a selection.
 */
export function createFeature<Value>(create: () => FeatureStore<Value>) {
  const Context = createContext<FeatureStore<Value> | null>(null)

  function Provider(props: { readonly store?: FeatureStore<Value>; readonly children?: ReactNode }) {
    const [store] = useState(() => props.store ?? create())
    useEffect(() => store.open(), [store])
    return <Context value={store}>{props.children}</Context>
  }

  const useFeature = ((select: (value: Value) => unknown = everything) =>
    useStore(
      useContext(Context)?.value ?? (nothing as FeatureStore<Value>['value']),
      useShallow(select),
    )) as UseFeature<Value>

  /** Reads the value whenever it is called, and never draws anything. */
  const useFeatureNow = () => useContext(Context)!.value.getState

  return [Provider, useFeature, useFeatureNow] as const
}
