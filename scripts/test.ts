/** Everything that must hold before a change is shared. */
import { step } from './steps.ts'

const tool = (path: string) => `node_modules/${path}`

await step('Types', [tool('typescript/bin/tsc'), '--noEmit'])
await step('Lint', [tool('oxlint/bin/oxlint'), '--deny-warnings'])
await step('Format', [tool('prettier/bin/prettier.cjs'), '--check', '--log-level', 'warn', '.'])
await step('Build', ['scripts/build.mjs', '--out', 'dist-test'])
await step('Unit tests', [tool('vitest/vitest.mjs'), 'run', '--project', 'unit'])
await step('Browser tests', [tool('vitest/vitest.mjs'), 'run', '--project', 'browser'], {
  PELLMORA_BUILD: 'dist-test',
})
