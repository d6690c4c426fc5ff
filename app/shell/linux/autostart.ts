import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { homedir } from 'node:os'
import { dirname, join } from 'node:path'
import { commandLine } from '../commandLine.ts'
import type { LaunchAtLoginControl } from '../Shell.ts'

const entryPath = () =>
  join(process.env.XDG_CONFIG_HOME || join(homedir(), '.config'), 'autostart', 'pellmora.desktop')

/** Values of an entry read "\" as the start of an escape, and "%" as the start of a field. */
const entry = (command: readonly string[]) => `[Desktop Entry]
Type=Application
Name=Pellmora
Exec=${commandLine(command).replaceAll('\\', '\\\\').replaceAll('%', '%%')}
`

/** Desktops keep an entry that the user has switched off, with a line that says so. */
const isSwitchedOff = (text: string) => /^(Hidden=true|X-GNOME-Autostart-enabled=false)\s*$/m.test(text)

export const autostart = (command: readonly string[] | null): LaunchAtLoginControl => ({
  supported: command !== null,
  enabled: async () => {
    const text = await readFile(entryPath(), 'utf8').catch(() => null)
    return text !== null && !isSwitchedOff(text)
  },
  set: async (wanted) => {
    const path = entryPath()
    if (!wanted || !command) return rm(path, { force: true })
    await mkdir(dirname(path), { recursive: true })
    await writeFile(path, entry([...command, '--at-login']))
  },
})
