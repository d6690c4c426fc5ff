import type { Desktop, DesktopStart } from './Desktop.ts'

const systems: Partial<Record<NodeJS.Platform, (start: DesktopStart) => Promise<Desktop>>> = {
  win32: async (start) => (await import('./windows/windowsDesktop.ts')).openWindowsDesktop(start),
  darwin: async (start) => (await import('./mac/macDesktop.ts')).openMacDesktop(start),
}

export const openDesktop = async (start: DesktopStart): Promise<Desktop> =>
  (systems[process.platform] ?? (await import('./linux/linuxDesktop.ts')).openLinuxDesktop)(start)
