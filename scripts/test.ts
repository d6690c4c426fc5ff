/** Everything that must hold before a change is shared. */
import { openCloudKeeper } from '../tests/cloudKeeper.ts'
import { step } from './steps.ts'

const tool = (path: string) => `node_modules/${path}`

// It is ready when the first test asks.
const keeper = await openCloudKeeper()
const cloudStarts = keeper.start()

await step('Types', [tool('typescript/bin/tsc'), '--noEmit'])
await step('Types of the cloud', [tool('typescript/bin/tsc'), '--noEmit', '--project', 'cloud'])
await step('Lint', [tool('oxlint/bin/oxlint'), '--deny-warnings'])
await step('Format', [tool('prettier/bin/prettier.cjs'), '--check', '--log-level', 'warn', '.'])
await step('Build', ['scripts/build.mjs', '--out', 'dist-test'])

await cloudStarts
const cloud = { PELLMORA_TEST_CLOUD: keeper.address }
await step('Unit tests', [tool('vitest/vitest.mjs'), 'run', '--project', 'unit'], cloud)
await step('Browser tests', [tool('vitest/vitest.mjs'), 'run', '--project', 'browser'], {
  ...cloud,
  PELLMORA_BUILD: 'dist-test',
})
await keeper.close()
