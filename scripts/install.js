// Installs what is missing. Plain Node.js: it runs before anything is installed.
import { execSync } from 'node:child_process'
import { existsSync, readFileSync } from 'node:fs'
import { leaveToOwner } from './leaveToOwner.js'

const readJson = (file) => JSON.parse(readFileSync(file, 'utf8'))
const run = (command) => execSync(command, { stdio: 'inherit' })

export function installPackages() {
  const [major, minor] = process.versions.node.split('.').map(Number)
  if (major < 20 || (major === 20 && minor < 19)) {
    console.error(`KELVO needs Node.js 20.19 or newer; this is ${process.versions.node}.`)
    process.exit(1)
  }
  if (arePackagesCurrent()) return
  console.log('Installing packages, which takes about a minute…')
  run('npm ci --include=dev --loglevel=error')
  leaveToOwner('node_modules')
}

/** npm writes its own list last, so an installation that broke off has none. */
function arePackagesCurrent() {
  if (!existsSync('node_modules/.package-lock.json')) return false
  const installed = readJson('node_modules/.package-lock.json').packages
  return Object.entries(readJson('package-lock.json').packages).every(
    ([path, wanted]) => !path || wanted.optional || installed[path]?.version === wanted.version,
  )
}

/** Gives the path of Chromium, and installs Debian's where there is none. */
export function installChromium() {
  const known = process.env.CHROMIUM ?? findChromium()
  if (known) return known
  console.log('Installing Chromium for the browser tests (or set CHROMIUM to its path).')
  installFromDebian('chromium')
  return findChromium()
}

const findChromium = () => findProgram('chromium', 'chromium-browser', 'google-chrome')

export const hasWebKit = () => !!findProgram('WebKitWebDriver') && !!findProgram('Xvfb')

/** Where Debian's can't be installed, the tests do without. */
export function installWebKit() {
  if (hasWebKit() || !findProgram('apt-get')) return
  console.log('Installing WebKit for the browser tests.')
  try {
    installFromDebian('webkit2gtk-driver xvfb')
  } catch (error) {
    console.warn(error.message)
  }
}

function installFromDebian(packages) {
  const sudo = process.getuid?.() === 0 ? '' : 'sudo '
  run(
    `${sudo}apt-get update -qq && ${sudo}env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq ${packages} > /dev/null`,
  )
}

function findProgram(...names) {
  const paths = process.env.PATH.split(':').flatMap((folder) => names.map((name) => `${folder}/${name}`))
  return paths.find((path) => existsSync(path))
}
