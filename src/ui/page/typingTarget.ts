/** Whether keys pressed there are text, so that no single-key shortcut may take them. */
export const isTypingTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (['INPUT', 'TEXTAREA', 'SELECT'].includes(target.tagName) || target.isContentEditable)

const withoutText = ['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit']

/** Whether letters pressed there become words of the user's: a switch or a list to choose from takes keys, but no text. */
export const isTextField = (target: EventTarget | null): boolean =>
  isTypingTarget(target) &&
  !(target instanceof HTMLSelectElement) &&
  !(target instanceof HTMLInputElement && withoutText.includes(target.type))
