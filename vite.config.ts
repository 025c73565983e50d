import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { brotliCompress, gzipSync } from 'node:zlib'
import tailwind from '@tailwindcss/vite'
import react from '@vitejs/plugin-react'
import { defineConfig, type Plugin } from 'vite'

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
          writeFileSync(`${file}.br`, await promisify(brotliCompress)(bytes))
        }),
      )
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
    rolldownOptions: { input: ['index.html', ...publicPages] },
  },
  worker: { format: 'es' },
})
