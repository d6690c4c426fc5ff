import { createContext, useContext } from 'react'

/** What a `Field` tells the control inside it. */
export type FieldControl = {
  readonly id?: string
  readonly 'aria-describedby'?: string | undefined
  readonly 'aria-invalid'?: true | undefined
}

const nothing: FieldControl = {}

export const FieldContext = createContext<FieldControl>(nothing)

export const useFieldControl = (): FieldControl => useContext(FieldContext)
