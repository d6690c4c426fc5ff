import type { KeyboardEvent } from 'react'

/** For a form's keys: Enter leads to the next field while that is empty, and only then sends the form. */
export function enterGoesOn(event: KeyboardEvent<HTMLFormElement>): void {
  const { key, target, currentTarget: form } = event
  if (key !== 'Enter' || !(target instanceof HTMLInputElement)) return
  const fields = [...form.querySelectorAll('input')]
  const next = fields[fields.indexOf(target) + 1]
  if (!next || next.value) return
  event.preventDefault()
  next.focus()
}
