import { defineConfig } from 'vitest/config'

const app = './vite.config.ts'
/** What runs without a page around it. */
const core = ['src/{base,cvk,im,native,services,api}/**/*.test.ts']
/** A busy machine makes tests slow, but not wrong. */
const patient = {
  testTimeout: 30_000,
  hookTimeout: 60_000,
  expect: { poll: { timeout: 15_000, interval: 10 } },
  setupFiles: ['tests/patience.ts'],
}

export default defineConfig({
  test: {
    silent: 'passed-only',
    globalSetup: 'tests/tidy.ts',
    projects: [
      // A DOM takes longer to set up than most of these tests take.
      { extends: app, test: { ...patient, name: 'core', environment: 'node', include: core } },
      {
        extends: app,
        test: {
          ...patient,
          name: 'app',
          environment: 'happy-dom',
          include: ['src/**/*.test.ts'],
          exclude: core,
        },
      },
      {
        // Loading the server takes longer than most of its tests: the files that a worker runs share it.
        extends: app,
        test: {
          ...patient,
          name: 'server',
          environment: 'node',
          include: ['server/**/*.test.ts'],
          isolate: false,
        },
      },
      {
        // Real browsers on the built app. They wait for the others, since what a person sees depends on time. The
        // files that a worker runs share its browser.
        extends: app,
        test: {
          ...patient,
          name: 'browser',
          environment: 'node',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/setup.ts',
          sequence: { groupOrder: 1 },
          isolate: false,
          maxWorkers: 7,
          testTimeout: 180_000,
          hookTimeout: 180_000,
          expect: { poll: { timeout: 30_000 } },
        },
      },
    ],
  },
})
