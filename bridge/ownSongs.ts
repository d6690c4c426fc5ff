/** Where the user's own songs stand in the stored settings, which only name them: their bytes are files of the page. */
export const settingsKey = 'app-settings'
export const keptSongSource = 'kept-track:'
