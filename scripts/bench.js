// Measures how fast KELVO is: every file of `bench/`, or those named (`npm run bench -- writes`).
import { execFileSync } from 'node:child_process'
import { buildFolder, nodeBundle, serverEntries } from './build.js'
import { installChromium, installPackages } from './install.js'

installPackages()
process.env.CHROMIUM = installChromium()
execFileSync(process.execPath, ['scripts/build.js'], { stdio: 'inherit' })
process.env.TEST_BUILD_DIR = buildFolder

const { build } = await import('vite')
await build(nodeBundle({ runAll: 'bench/support/runAll.ts', worker: serverEntries.worker }, `${buildFolder}/bench`))
// In a process of its own: what a build leaves behind slows what is measured.
execFileSync(process.execPath, [`${buildFolder}/bench/runAll.js`, ...process.argv.slice(2)], { stdio: 'inherit' })
