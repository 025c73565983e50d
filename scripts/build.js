// Builds client and server into BUILD_DIR (`dist`), when a source has changed since the last time.
import { createHash } from 'node:crypto'
import { existsSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { leaveToOwner } from './leaveToOwner.js'

const sourceFolders = ['src', 'server', 'pages', 'public', 'catalogues']
const sourceFiles = ['index.html', 'package-lock.json', 'vite.config.ts', 'scripts/build.js']

/** It must lie inside the project, where the built server finds its packages. */
export const buildFolder = resolve(process.env.BUILD_DIR ?? 'dist')

/** Code that runs in Node.js, as one bundle an entry: that is how it finds functions, jobs and rules by folder. */
export function nodeBundle(input, outDir) {
  return {
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    resolve: { tsconfigPaths: true },
    build: {
      ssr: true,
      target: 'node20',
      outDir,
      emptyOutDir: true,
      sourcemap: true,
      rolldownOptions: { input, output: { chunkFileNames: '[name]-[hash].js' } },
    },
  }
}

const worker = 'server/apart/worker.ts'
export const serverEntries = {
  main: 'server/main.ts',
  printOutbox: 'server/printOutbox.ts',
  removeSecondFactor: 'server/removeSecondFactor.ts',
  restored: 'server/restored.ts',
  worker,
}

/** A service worker has to be one plain script at the site's root. */
function pushWorker(outDir) {
  const lib = {
    entry: 'src/platform/pushWorker.ts',
    name: 'pushWorker',
    formats: ['iife'],
    fileName: () => 'push-worker.js',
  }
  return {
    configFile: false,
    logLevel: 'warn',
    publicDir: false,
    resolve: { tsconfigPaths: true },
    build: { outDir, emptyOutDir: false, lib },
  }
}

const largestSource = 1e6

/** Of what the files hold, so that another server with the same code takes a copy of this build for its own. */
function fingerprint() {
  const inFolders = sourceFolders.flatMap((folder) =>
    readdirSync(folder, { recursive: true }).map((name) => join(folder, name)),
  )
  const hash = createHash('sha256')
  for (const file of [...sourceFiles, ...inFolders].sort()) {
    const found = statSync(file, { throwIfNoEntry: false })
    if (!found?.isFile()) continue
    hash.update(`${file} ${found.size}\n`)
    // A video is known by its size.
    if (found.size < largestSource) hash.update(readFileSync(file))
  }
  return hash.digest('hex')
}

export async function buildIfChanged() {
  const stamp = join(buildFolder, 'built-from')
  const sources = fingerprint()
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === sources) return

  console.log('Building…')
  rmSync(stamp, { force: true })
  process.env.NODE_ENV = 'production'
  // A part of the version (`appVersion`): 2605171430 is 17 May 2026, 14:30 UTC.
  process.env.VITE_BUILT_AT = new Date().toISOString().replace(/\D/g, '').slice(2, 12)
  const { build } = await import('vite')
  const client = join(buildFolder, 'client')
  await Promise.all([
    build({ logLevel: 'warn', build: { outDir: client, emptyOutDir: true } }).then(() => build(pushWorker(client))),
    build(nodeBundle(serverEntries, join(buildFolder, 'server'))),
  ])
  writeFileSync(stamp, sources)
  leaveToOwner(buildFolder)
}

if (process.argv[1] === import.meta.filename) await buildIfChanged()
