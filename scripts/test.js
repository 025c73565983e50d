// Everything CI runs. With folders or files as arguments it checks only those.
import { spawnSync } from 'node:child_process'
import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, relative } from 'node:path'
import { installChromium, installPackages, installWebKit } from './install.js'

installPackages()
const only = process.argv.slice(2).map((path) => path.replace(/^\.\//, ''))
const opensBrowser = (path) => /^tests(?!\/handlers)/.test(path)
if (only.length === 0 || only.some(opensBrowser)) {
  process.env.CHROMIUM = installChromium()
  installWebKit()
}

const bin = (name) => `node_modules/.bin/${name}`
const passes = (name, args) => spawnSync(bin(name), args, { stdio: 'inherit' }).status === 0

function typesHold() {
  if (only.length === 0) return passes('tsc', [])
  const { stdout } = spawnSync(bin('tsc'), ['--pretty', 'false'], { encoding: 'utf8', maxBuffer: 1e8 })
  const errors = stdout.split(/\n(?=\S)/).filter((error) => only.some((path) => error.startsWith(path)))
  for (const error of errors) console.log(error)
  return errors.length === 0
}

/** More than these are no accident. */
const mostRepeatedFiles = 3

/**
 * In a whole run, a road in a browser or a race between servers can lose the machine to all the others. The few files
 * that failed go once more, by themselves: what is broken fails again. An error outside all tests names no file, and
 * then everything goes once more.
 */
function testsHold() {
  if (only.length > 0) return passes('vitest', ['run', '--passWithNoTests', ...only])

  const report = join(mkdtempSync(join(tmpdir(), 'kelvo-tests-')), 'report.json')
  const reporters = ['--reporter=default', '--reporter=json', `--outputFile.json=${report}`]
  if (passes('vitest', ['run', ...reporters])) return true

  const failed = failedFiles(report)
  if (failed.length > mostRepeatedFiles) return false
  console.log(`Once more: ${failed.join(', ') || 'everything'}`)
  return passes('vitest', ['run', ...failed])
}

function failedFiles(report) {
  try {
    const { testResults } = JSON.parse(readFileSync(report, 'utf8'))
    return testResults.filter(({ status }) => status === 'failed').map(({ name }) => relative('.', name))
  } catch {
    return []
  }
}

const checks = {
  types: typesHold,
  lint: () => passes('oxlint', ['--deny-warnings', ...only]),
  format: () => passes('oxfmt', ['--check', ...only]),
  tests: testsHold,
}
const failed = Object.keys(checks).filter((name) => !checks[name]())
if (failed.length > 0) console.error(`Failed: ${failed.join(', ')}`)
process.exit(failed.length > 0 ? 1 : 0)
