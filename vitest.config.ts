import { availableParallelism } from 'node:os'
import { defineConfig } from 'vitest/config'
import { BaseSequencer, type TestSpecification } from 'vitest/node'
import { LONGEST, PATIENCE } from './tests/limits.ts'

const app = './vite.config.ts'
/** What runs without a page around it. */
const core = ['src/{base,cvk,im,native,services,api}/**/*.test.ts']
const patient = {
  testTimeout: LONGEST,
  hookTimeout: LONGEST,
  expect: { poll: { timeout: PATIENCE, interval: 10 } },
  setupFiles: ['tests/patience.ts'],
}
/** Sooner there than processes of their own. */
const threads = { pool: 'threads' as const }

/** Those that mostly wait, for servers of their own, begin first: at the end the others would wait for them. */
class WaitingFirst extends BaseSequencer {
  async sort(files: TestSpecification[]) {
    const waits = ({ moduleId }: TestSpecification) => /(soak|killed|anew)\.test\.ts$/.test(moduleId)
    return (await super.sort(files)).sort((a, b) => Number(waits(b)) - Number(waits(a)))
  }
}

export default defineConfig({
  test: {
    silent: 'passed-only',
    globalSetup: 'tests/tidy.ts',
    sequence: { sequencer: WaitingFirst },
    projects: [
      // A DOM takes longer to set up than most of these tests take.
      { extends: app, test: { ...patient, ...threads, name: 'core', environment: 'node', include: core } },
      {
        extends: app,
        test: {
          ...patient,
          ...threads,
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
        // files that a worker runs share its browser, which keeps two cores busy with its two or three phones.
        extends: app,
        test: {
          ...patient,
          name: 'browser',
          environment: 'node',
          include: ['tests/**/*.test.ts'],
          globalSetup: 'tests/setup.ts',
          sequence: { groupOrder: 1 },
          isolate: false,
          maxWorkers: Math.min(Math.max(Math.ceil(availableParallelism() / 2), 2), 7),
          expect: { poll: { timeout: PATIENCE, interval: 50 } },
        },
      },
    ],
  },
})
