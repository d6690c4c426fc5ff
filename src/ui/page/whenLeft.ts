/** For `onBlur`. After a look at another window the writing goes on, so that leaves no field. */
export const whenLeft =
  <Event>(leave: (event: Event) => unknown) =>
  (event: Event): void => {
    if (document.hasFocus()) leave(event)
  }
