import { homedir } from 'node:os'
import { join } from 'node:path'

const { argv, env, platform } = process

/** What a start wants: the application, only its capture box, or to be ready without getting in the way. */
export type Wish = 'app' | 'capture' | 'background'
const wish: Wish = argv.includes('--capture') ? 'capture' : argv.includes('--at-login') ? 'background' : 'app'

function defaultUserData(): string {
  const base: Partial<Record<NodeJS.Platform, string | undefined>> = {
    win32: env.APPDATA ?? join(homedir(), 'AppData', 'Roaming'),
    darwin: join(homedir(), 'Library', 'Application Support'),
  }
  return join(base[platform] ?? env.XDG_CONFIG_HOME ?? join(homedir(), '.config'), 'Pellmora')
}

/** With simulation mode the whole application runs against simulated services. */
export const IS_TEST = env.PELLMORA_TEST === '1'

export const environment = {
  userData: env.PELLMORA_USER_DATA || defaultUserData(),
  isUsualData: !env.PELLMORA_USER_DATA,
  testFlags: { test: IS_TEST, prodOnboarding: IS_TEST && env.PELLMORA_PROD_ONBOARDING === '1' },
  wish,
  /** The address of the page server in a development run; built pages otherwise. */
  devServer: IS_TEST && env.PELLMORA_DIST === '1' ? null : env.PELLMORA_DEV_SERVER || null,
  /** Lets a simulated run keep sessions and secrets in its own data folder, under a key that is no secret. */
  fakeSecrets:
    IS_TEST &&
    Boolean(env.PELLMORA_USER_DATA) &&
    [env.PELLMORA_FAKE_SECRETS, env.PELLMORA_FAKE_AUTH].includes('1'),
  /** Simulated accounts on the user's own data would pass for another person's. */
  fakeAccounts: IS_TEST && Boolean(env.PELLMORA_USER_DATA) && env.PELLMORA_FAKE_AUTH === '1',
  /** As on a desktop that places no windows for us. */
  plainWindows: IS_TEST && env.PELLMORA_PLAIN_WINDOWS === '1',
  /** On a Mac the application stays open without a window. */
  outlivesWindow: platform === 'darwin' || (IS_TEST && env.PELLMORA_OUTLIVES_WINDOW === '1'),
  fakeGrove: IS_TEST && Boolean(env.PELLMORA_USER_DATA) && env.PELLMORA_FAKE_SOCIAL === '1',
  /** A hosted project instead of the one in `config/cloud.json`. */
  cloud: { url: env.PELLMORA_CLOUD_URL || null, key: env.PELLMORA_CLOUD_KEY || null },
  /** Milliseconds by which each write of the pages is late, as on a busy disk. */
  writeDelay: IS_TEST ? Number(env.PELLMORA_WRITE_DELAY ?? 0) : 0,
  debugPort: IS_TEST && env.PELLMORA_DEBUG_PORT ? Number(env.PELLMORA_DEBUG_PORT) : null,
} as const
