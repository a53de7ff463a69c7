import { defineConfig } from 'vitest/config'

const app = './vite.config.ts'
/** What runs without a page around it. */
const core = ['src/{base,cvk,im,native,services,api}/**/*.test.ts']

export default defineConfig({
  test: {
    silent: 'passed-only',
    projects: [
      // A DOM takes longer to set up than most of these tests take.
      { extends: app, test: { name: 'core', environment: 'node', include: core } },
      {
        extends: app,
        test: { name: 'app', environment: 'happy-dom', include: ['src/**/*.test.ts'], exclude: core },
      },
      {
        extends: app,
        test: { name: 'server', environment: 'node', include: ['server/**/*.test.ts'], testTimeout: 20_000 },
      },
      {
        // Real browsers on the built app. They wait for the others, since what a person sees depends on time. The
        // files that a worker runs share its browser.
        extends: app,
        test: {
          name: 'browser',
          environment: 'node',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/setup.ts',
          sequence: { groupOrder: 1 },
          isolate: false,
          maxWorkers: 5,
          testTimeout: 60_000,
          hookTimeout: 120_000,
        },
      },
    ],
  },
})
