/** Everything that must hold before a change is shared. */
import { openCloudKeeper } from '../tests/cloudKeeper.ts'
import { step } from './steps.ts'

const tool = (path: string) => `node_modules/${path}`
const onlyChanged = ['--cache', '--cache-strategy', 'content']

// It is ready when the first test asks.
const keeper = await openCloudKeeper()
const cloudStarts = keeper.start()

// Nothing else needs what they find, so they run beside the build and the unit tests.
const checks = Promise.all([
  step('Types', [tool('typescript/bin/tsc'), '--noEmit']),
  step('Types of the pages', [tool('typescript/bin/tsc'), '--noEmit', '--project', 'src']),
  step('Types of the cloud', [tool('typescript/bin/tsc'), '--noEmit', '--project', 'cloud']),
  step('Lint', [tool('oxlint/bin/oxlint'), '--deny-warnings']),
  step('Format', [tool('prettier/bin/prettier.cjs'), '--check', ...onlyChanged, '--log-level', 'warn', '.']),
])
await step('Build', ['scripts/build.mjs', '--out', 'dist-test'])

await cloudStarts
const cloud = { PELLMORA_TEST_CLOUD: keeper.address }
await step('Unit tests', [tool('vitest/vitest.mjs'), 'run', '--project', 'unit'], cloud)
await checks
await step('Browser tests', [tool('vitest/vitest.mjs'), 'run', '--project', 'browser'], {
  ...cloud,
  PELLMORA_BUILD: 'dist-test',
})
await keeper.close()
