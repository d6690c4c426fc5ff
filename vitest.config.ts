import { defineConfig, mergeConfig } from 'vitest/config'
import { patience } from './tests/browser/eventually.ts'
import { zoneWhereItIs } from './tests/zoneWhereItIs.ts'
import vite from './vite.config.ts'

/** The router names its module form for Node only as "module-sync". */
const moduleForms = ['module-sync', 'node', 'development']

export default mergeConfig(
  vite,
  defineConfig({
    test: {
      globalSetup: 'tests/cloudSetup.ts',
      projects: [
        {
          extends: true,
          resolve: { conditions: moduleForms },
          ssr: { resolve: { conditions: moduleForms } },
          test: {
            name: 'unit',
            include: ['{app,bridge,cloud,src}/**/*.test.{ts,tsx}'],
            environment: 'node',
            setupFiles: 'tests/componentPatience.ts',
            // A fresh context for each file instead of a fresh process: as separate, at a third of the cost.
            pool: 'vmForks',
            // A busy machine takes seconds for what a free one does at once.
            testTimeout: 30_000,
          },
        },
        {
          // The real app in the real browser; run `npm run build` first.
          extends: true,
          test: {
            name: 'browser',
            include: ['tests/browser/**/*.test.ts'],
            environment: 'node',
            // The same day for every run, far from its midnight and from summer time.
            env: { TZ: zoneWhereItIs(12) },
            // Each step has its own patience.
            testTimeout: 5 * patience,
            hookTimeout: 5 * patience,
            expect: { poll: { timeout: patience } },
            maxWorkers: 4,
          },
        },
      ],
    },
  }),
)
