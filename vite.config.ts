import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve, sep } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, constants, gzipSync } from 'node:zlib'
import tailwind from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin, type Rolldown } from 'vite'
import { checkBinders } from './src/app/binders/checkBinders.ts'

/** The best compression takes most of a build's time, which a throwaway build in another folder does without. */
const params = { [constants.BROTLI_PARAM_QUALITY]: process.env.BUILD_DIR ? 4 : 11 }

/** Compresses once at build time, so that the server only hands files out. */
function precompress(): Plugin {
  return {
    name: 'precompress',
    apply: 'build',
    async writeBundle({ dir = '' }) {
      const names = readdirSync(dir, { recursive: true, encoding: 'utf8' })
      const files = names.filter((name) => /\.(m?js|css|svg|wasm)$/.test(name)).map((name) => join(dir, name))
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

/** Else the compiler would remember texts beyond a switch of language. */
function forgetWithLanguage(): Plugin {
  const runtime = 'src/ui/compilerRuntime.ts'
  return {
    name: 'forget-with-language',
    enforce: 'pre',
    resolveId(source, importer) {
      if (source === 'react/compiler-runtime' && !importer?.endsWith(runtime)) return resolve(runtime)
    },
  }
}

/** Each folder of `pages/` is a page of its own; the kit's is for developers only. */
const publicPages = readdirSync('pages')
  .filter((name) => name !== 'kit')
  .map((name) => `pages/${name}/index.html`)

const appFiles = readdirSync('src/app', { recursive: true, encoding: 'utf8' }).map((file) => file.replaceAll(sep, '/'))
checkBinders(appFiles)

/** Binders without a condition beside them are drawn from the start, and so are the bars for nearly everybody. */
function bindersOfFirstScreen(): string[] {
  const isAlwaysDrawn = (file: string) =>
    /^(windows|background)\/[a-z]\w*\.tsx$/.test(file) && !appFiles.includes(file.replace('.tsx', '.when.ts'))
  return appFiles.filter((file) => /^(bars|home)\/\d[\w-]*\.tsx$/.test(file) || isAlwaysDrawn(file))
}

/** Whatever these files of `src/app` import, directly or not, and no earlier chunk has taken. */
function chunk(name: string, files: string[], tags?: ['$initial']): Rolldown.CodeSplittingGroup {
  let members: Set<string> | undefined
  return {
    debugName: name,
    tags,
    includeDependenciesRecursively: false,
    name(module, graph) {
      if (!members) {
        members = new Set(files.map((file) => resolve('src/app', file)))
        for (const id of members)
          for (const imported of graph.getModuleInfo(id)?.importedIds ?? []) members.add(imported)
        // The public pages share the first chunk, and must not start the app.
        members.delete(resolve('src/app/main.tsx'))
      }
      return members.has(module) ? name : null
    },
  }
}

const firstScreen = ['SignedInApp.tsx', 'views/dashboard.tsx', 'views/list.tsx', ...bindersOfFirstScreen()]

/** What is always needed together comes as one file: left alone it would be two hundred, fetched in waves. */
const groups = [
  chunk('start', ['main.tsx'], ['$initial']),
  // What the public pages need of the frame, so that they do without the rest of it.
  chunk('public', firstScreen, ['$initial']),
  chunk('database', ['listeners/openLeadsAhead.ts']),
  chunk('frame', firstScreen),
]

export default defineConfig({
  plugins: [react({ compiler: true }), forgetWithLanguage(), tailwind(), precompress()],
  resolve: { tsconfigPaths: true },
  build: {
    outDir: 'dist/client',
    assetsInlineLimit: 0,
    reportCompressedSize: false,
    chunkSizeWarningLimit: 1500,
    rolldownOptions: {
      checks: { pluginTimings: false },
      input: ['index.html', ...publicPages],
      output: { codeSplitting: { groups } },
    },
  },
  worker: { format: 'es' },
})
