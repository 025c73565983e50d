// Installs what is missing, builds what changed, and runs the server, or one of the operator's commands.
import { execFileSync } from 'node:child_process'
import { pathToFileURL } from 'node:url'
import { buildFolder } from './build.js'
import { installPackages } from './install.js'

installPackages()
try {
  // In a process of its own, so that the server does not carry the build's memory all day.
  execFileSync(process.execPath, ['scripts/build.js'], { stdio: 'inherit' })
} catch {
  process.exit(1)
}

process.env.NODE_ENV = 'production'
process.setSourceMapsEnabled(true)
const commands = { '--outbox': 'printOutbox', '--restored': 'restored', '--remove-second-factor': 'removeSecondFactor' }
const program = commands[process.argv[2]] ?? 'main'
await import(pathToFileURL(`${buildFolder}/server/${program}.js`).href)
