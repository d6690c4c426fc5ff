import { defineConfig, mergeConfig } from 'vitest/config'
import vite from './vite.config.ts'

export default mergeConfig(
  vite,
  defineConfig({
    test: {
      projects: [
        {
          extends: true,
          test: {
            name: 'unit',
            include: ['{app,bridge,src}/**/*.test.{ts,tsx}'],
            environment: 'node',
          },
        },
        {
          // The real app in the real browser; run `npm run build` first.
          extends: true,
          test: {
            name: 'browser',
            include: ['tests/browser/**/*.test.ts'],
            environment: 'node',
            // A busy machine takes seconds for what a free one does at once.
            testTimeout: 120_000,
            hookTimeout: 120_000,
            expect: { poll: { timeout: 15_000 } },
            maxWorkers: 3,
            // A shared machine may stall a real browser for seconds; at home a test that wavers must show.
            retry: process.env.CI ? 1 : 0,
          },
        },
      ],
    },
  }),
)
