// Runs in osascript and answers the chosen path, or nothing.
const CANCELLED = -128

// oxlint-disable-next-line no-unused-vars
function run([kind, folder, name, ...extensions]) {
  const app = Application.currentApplication()
  app.includeStandardAdditions = true
  app.activate()
  const place = { withPrompt: 'Pellmora', defaultLocation: Path(folder) }
  try {
    // Saving suggests a name and ignores the extensions. Opening filters by them, and without any
    // it leaves ofType out, so that no kind of file is ruled out.
    const path =
      kind === 'save'
        ? app.chooseFileName({ ...place, defaultName: name })
        : app.chooseFile(extensions.length > 0 ? { ...place, ofType: extensions } : place)
    return path.toString()
  } catch (error) {
    // A cancel counts as an answer; other errors still fail the script.
    if (error.errorNumber === CANCELLED) return ''
    throw error
  }
}
