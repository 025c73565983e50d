// Everything CI runs. With folders or files as arguments it checks only those.
import { spawnSync } from 'node:child_process'
import { installChromium, installPackages } from './install.js'

installPackages()
const only = process.argv.slice(2).map((path) => path.replace(/^\.\//, ''))
const opensBrowser = (path) => /^tests(?!\/handlers)/.test(path)
if (only.length === 0 || only.some(opensBrowser)) process.env.CHROMIUM = installChromium()

const bin = (name) => `node_modules/.bin/${name}`
const passes = (name, args) => spawnSync(bin(name), args, { stdio: 'inherit' }).status === 0

function typesHold() {
  if (only.length === 0) return passes('tsc', [])
  const { stdout } = spawnSync(bin('tsc'), ['--pretty', 'false'], { encoding: 'utf8', maxBuffer: 1e8 })
  const errors = stdout.split(/\n(?=\S)/).filter((error) => only.some((path) => error.startsWith(path)))
  for (const error of errors) console.log(error)
  return errors.length === 0
}

const checks = {
  types: typesHold,
  lint: () => passes('oxlint', ['--deny-warnings', ...only]),
  format: () => passes('oxfmt', ['--check', ...only]),
  tests: () => passes('vitest', ['run', ...(only.length > 0 ? ['--passWithNoTests', ...only] : [])]),
}
const failed = Object.keys(checks).filter((name) => !checks[name]())
if (failed.length > 0) console.error(`Failed: ${failed.join(', ')}`)
process.exit(failed.length > 0 ? 1 : 0)
