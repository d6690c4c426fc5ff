/**
 * The browser keeps one list of what was typed, for all texts of the page: with the focus elsewhere, or in a text that has
 * nothing left to undo, Ctrl+Z takes words from the one that was written in before, even behind a dialog. Its undo and redo
 * reach only the text that has the caret.
 */
export function keepUndoAtCaret(page: Window): void {
  const onBeforeInput = (event: InputEvent) => {
    const isElsewhere = !(event.target as Node).contains(document.activeElement)
    if (event.inputType.startsWith('history') && isElsewhere) event.preventDefault()
  }
  page.addEventListener('beforeinput', onBeforeInput, true)
}
