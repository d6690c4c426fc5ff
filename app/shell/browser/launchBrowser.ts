import puppeteer, { type Browser } from 'puppeteer-core'
import { withoutCrashReports } from './crashReports.ts'
import { prepareProfile } from './prepareProfile.ts'

export type BrowserStart = {
  readonly executable: string
  readonly profile: string
  readonly firstAddress: string
  /** Opens the browser's debugging port on loopback. Only for automated runs. */
  readonly debugPort: number | null
}

/** From an elevated terminal, or as Edge, the browser on Windows would start itself anew, without our pipe. */
export const sameProcessFlags = ['--do-not-de-elevate', '--edge-skip-compat-layer-relaunch']

const flags = [
  ...sameProcessFlags,
  '--no-first-run',
  '--no-default-browser-check',
  '--disable-sync',
  '--disable-extensions',
  '--disable-component-update',
  '--disable-background-networking',
  '--disable-session-crashed-bubble',
  '--hide-crash-restore-bubble',
  '--noerrdialogs',
  '--password-store=basic',
  '--disable-features=Translate,MediaRouter,OptimizationHints,GlobalMediaControls,IntensiveWakeUpThrottling,CalculateNativeWinOcclusion',
  // The focus timer ticks and plays its cues behind other windows and before the first click.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
]

/** As root the browser runs only without its sandbox; the second flag hides the bar that warns of it. */
export const rootFlags = process.getuid?.() === 0 ? ['--no-sandbox', '--test-type'] : []

const { DISPLAY, WAYLAND_DISPLAY } = process.env
/** On X11 a window opens out of sight; its first, empty page would flash white before it can be hidden. */
const x11Flags = ['--ozone-platform=x11', '--window-position=20000,20000', '--window-size=1,1']
const platformFlags =
  process.platform !== 'linux' ? [] : DISPLAY ? x11Flags : WAYLAND_DISPLAY ? ['--ozone-platform=wayland'] : []

/** Arguments that open one more application window in the browser that runs on the profile. */
export function windowArguments(profile: string, address: string): string[] {
  return [`--user-data-dir=${profile}`, ...flags, ...rootFlags, ...platformFlags, `--app=${address}`]
}

export async function launchBrowser(start: BrowserStart): Promise<Browser> {
  prepareProfile(start.profile)
  return puppeteer.launch({
    executablePath: start.executable,
    env: withoutCrashReports(start.profile),
    pipe: true,
    ignoreDefaultArgs: true,
    defaultViewport: null,
    waitForInitialPage: false,
    handleSIGINT: false,
    handleSIGTERM: false,
    handleSIGHUP: false,
    args: [
      '--remote-debugging-pipe',
      ...(start.debugPort === null
        ? []
        : [
            `--remote-debugging-port=${start.debugPort}`,
            '--remote-debugging-address=127.0.0.1',
            // Machines that test and photograph have no graphics chip; the garden is then drawn by the processor.
            '--enable-unsafe-swiftshader',
            // Said at once, since the browser otherwise finds out by starting its graphics process twice.
            '--use-gl=angle',
            '--use-angle=swiftshader-webgl',
          ]),
      ...windowArguments(start.profile, start.firstAddress),
    ],
  })
}
