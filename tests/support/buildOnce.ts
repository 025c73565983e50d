import { execFileSync } from 'node:child_process'
import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { resolve } from 'node:path'

/** Builds the app for this test run into a folder of its own, so that several runs can go at once. */
export default function buildOnce(): () => void {
  mkdirSync('dist', { recursive: true })
  const folder = mkdtempSync(resolve('dist/test-'))
  const remove = () => rmSync(folder, { recursive: true, force: true })
  try {
    execFileSync(process.execPath, ['scripts/build.js'], {
      env: { ...process.env, BUILD_DIR: folder },
      stdio: 'inherit',
    })
  } catch (error) {
    remove()
    throw error
  }
  process.env.TEST_BUILD_DIR = folder
  return remove
}
