/** Whether keys pressed there are text, so that no single-key shortcut may take them. */
export const isTypingTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (['INPUT', 'TEXTAREA', 'SELECT'].includes(target.tagName) || target.isContentEditable)

const withoutText = ['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit']

/** Whether letters pressed there have a meaning: they become words, or look for a choice in a list. */
export const takesLetters = (target: EventTarget | null): boolean =>
  isTypingTarget(target) && !(target instanceof HTMLInputElement && withoutText.includes(target.type))

/** Whether letters pressed there become words of the user's. */
export const isTextField = (target: EventTarget | null): boolean =>
  takesLetters(target) && !(target instanceof HTMLSelectElement)
