import { readdirSync, readFileSync } from 'node:fs'
import { availableParallelism, loadavg } from 'node:os'
import react from '@vitejs/plugin-react'
import { defineConfig, type TestProjectInlineConfiguration } from 'vitest/config'

type Options = TestProjectInlineConfiguration['test'] & { name: string }

/** What would reach the files after it in the same process. */
const replacesModules = /\bvi\.(mock|doMock|resetModules)\(/

/**
 * The test files with this ending. They share a process for each core, since loading the same modules for every file
 * takes far longer than the tests; files that replace modules have one each.
 */
function testsIn(
  folders: string[],
  ending: string,
  { name, ...options }: Options,
  plugins?: TestProjectInlineConfiguration['plugins'],
): TestProjectInlineConfiguration[] {
  const files = folders
    .flatMap((folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((file) => `${folder}/${file}`))
    .filter((file) => file.endsWith(ending))
  const apart = new Set(files.filter((file) => replacesModules.test(readFileSync(file, 'utf8'))))
  const together = files.filter((file) => !apart.has(file))
  return [
    { extends: true, plugins, test: { ...options, name, include: together, isolate: false } },
    { extends: true, plugins, test: { ...options, name: `${name}-apart`, include: [...apart] } },
  ]
}

/** Others are testing here too: more browsers would only make everybody's tests wait until they fail. */
const isBusy = loadavg()[1] > availableParallelism()

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    // The device's clock is one of three that the rules tell apart; tests need it fixed.
    env: { TZ: 'Europe/Warsaw' },
    testTimeout: 30_000,
    hookTimeout: 120_000,
    setupFiles: ['tests/support/everyFile.ts'],
    projects: [
      ...testsIn(['src', 'pages', 'catalogues', 'scripts'], '.test.ts', { name: 'rules' }),
      ...testsIn(
        ['src', 'pages'],
        '.test.tsx',
        { name: 'screens', environment: 'jsdom', setupFiles: ['tests/support/cleanPage.ts'] },
        [react({ compiler: true })],
      ),
      ...testsIn(['server', 'tests/handlers'], '.test.ts', {
        name: 'server',
        globalSetup: ['server/testing/sharedPostgres.ts', 'tests/support/buildWorker.ts'],
      }),
      {
        extends: true,
        test: {
          name: 'roads',
          include: ['tests/*/*.test.ts'],
          exclude: ['tests/handlers/**'],
          // After the other tests, since a server with its browser keeps more than one core busy.
          sequence: { groupOrder: 1 },
          maxWorkers: isBusy ? 2 : '60%',
          testTimeout: 240_000,
          expect: { poll: { timeout: 30_000 } },
          globalSetup: [
            'server/testing/sharedPostgres.ts',
            'tests/support/buildWorker.ts',
            'tests/support/buildOnce.ts',
          ],
        },
      },
    ],
  },
})
