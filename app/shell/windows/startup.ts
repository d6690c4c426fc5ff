import type { LaunchAtLoginControl } from '../Shell.ts'
import { readValue, removeValue, writeText } from './registry.ts'

const CURRENT = 'Software\\Microsoft\\Windows\\CurrentVersion'
const RUN = `${CURRENT}\\Run`
/** Here the task manager notes what the user has switched off: an odd first byte. */
const SWITCHED_OFF = `${CURRENT}\\Explorer\\StartupApproved\\Run`
const NAME = 'Pellmora'

/** Without the first program Windows opens a black console window beside the application. */
const startupCommand = (command: readonly string[]) =>
  ['conhost.exe --headless', ...command.map((part) => `"${part}"`), '--at-login'].join(' ')

export const startup = (command: readonly string[] | null): LaunchAtLoginControl => ({
  supported: command !== null,
  enabled: async () => {
    const switchedOff = ((readValue(SWITCHED_OFF, NAME)?.[0] ?? 0) & 1) === 1
    return readValue(RUN, NAME) !== null && !switchedOff
  },
  set: async (wanted) => {
    removeValue(SWITCHED_OFF, NAME)
    if (wanted && command) writeText(RUN, NAME, startupCommand(command))
    else removeValue(RUN, NAME)
  },
})
