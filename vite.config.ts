import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzipSync } from 'node:zlib'
import tailwind from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin, type Rolldown } from 'vite'

/** The best compression takes most of a build's time, which a throwaway build in another folder does without. */
const params = { [constants.BROTLI_PARAM_QUALITY]: process.env.BUILD_DIR ? 4 : 11 }

/** Compresses once at build time, so that the server only hands files out. */
function precompress(): Plugin {
  return {
    name: 'precompress',
    apply: 'build',
    async writeBundle({ dir = '' }) {
      const names = readdirSync(dir, { recursive: true, encoding: 'utf8' })
      const files = names.filter((name) => /\.(js|css|svg)$/.test(name)).map((name) => join(dir, name))
      await Promise.all(
        files.map(async (file) => {
          const bytes = readFileSync(file)
          writeFileSync(`${file}.gz`, gzipSync(bytes))
          writeFileSync(`${file}.br`, await promisify(brotliCompress)(bytes, { params }))
        }),
      )
    },
  }
}

/**
 * All that the sign-in screen needs goes into one file. Left alone it would be some fifty, each compressed by itself.
 * The entry stays out: the public pages share that file, and must not start the app.
 */
function startChunk(): Rolldown.CodeSplittingGroup {
  let needed: Set<string> | undefined
  return {
    debugName: 'start',
    tags: ['$initial'],
    includeDependenciesRecursively: false,
    name(module, graph) {
      const importsOf = (id: string) => graph.getModuleInfo(id)?.importedIds ?? []
      if (!needed) {
        needed = new Set(importsOf(resolve('src/app/main.tsx')))
        for (const id of needed) for (const imported of importsOf(id)) needed.add(imported)
      }
      return needed.has(module) ? 'start' : null
    },
  }
}

/** Each folder of `pages/` is a page of its own; the kit's is for developers only. */
const publicPages = readdirSync('pages')
  .filter((name) => name !== 'kit')
  .map((name) => `pages/${name}/index.html`)

export default defineConfig({
  plugins: [react({ compiler: true }), tailwind(), precompress()],
  resolve: { tsconfigPaths: true },
  build: {
    outDir: 'dist/client',
    assetsInlineLimit: 0,
    reportCompressedSize: false,
    chunkSizeWarningLimit: 1500,
    rolldownOptions: { input: ['index.html', ...publicPages], output: { codeSplitting: { groups: [startChunk()] } } },
  },
  worker: { format: 'es' },
})
