import react from '@vitejs/plugin-react'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: { tsconfigPaths: true },
  test: {
    // The device's clock is one of three that the rules tell apart; tests need it fixed.
    env: { TZ: 'Europe/Warsaw' },
    testTimeout: 30_000,
    hookTimeout: 120_000,
    setupFiles: ['tests/support/polishTexts.ts'],
    projects: [
      { extends: true, test: { name: 'rules', include: ['{src,pages,catalogues,scripts}/**/*.test.ts'] } },
      {
        extends: true,
        plugins: [react({ compiler: true })],
        test: {
          name: 'screens',
          include: ['{src,pages}/**/*.test.tsx'],
          environment: 'jsdom',
          setupFiles: ['tests/support/cleanPage.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'server',
          include: ['{server,tests/handlers}/**/*.test.ts'],
          globalSetup: ['server/testing/sharedPostgres.ts'],
        },
      },
      {
        extends: true,
        test: {
          name: 'roads',
          include: ['tests/*/*.test.ts'],
          exclude: ['tests/handlers/**'],
          // Each file runs a server and a browser: after the other tests, and only a few at once.
          sequence: { groupOrder: 1 },
          maxWorkers: 3,
          testTimeout: 240_000,
          expect: { poll: { timeout: 30_000 } },
          globalSetup: ['server/testing/sharedPostgres.ts', 'tests/support/buildOnce.ts'],
        },
      },
    ],
  },
})
