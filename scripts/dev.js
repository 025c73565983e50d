// For developing: pages reload on change, the server restarts on change, and `/kit` shows every control.
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, readdirSync } from 'node:fs'
import { buildFolder, nodeBundle, serverEntries } from './build.js'
import { installPackages } from './install.js'

installPackages()
if (existsSync('.env')) process.loadEnvFile('.env')
const { build, createServer, runnerImport } = await import('vite')
const source = async (file) => (await runnerImport(file, { resolve: { tsconfigPaths: true } })).module
const { withSettings } = await source('/server/pages/withSettings.ts')
const { freePort } = await source('/server/freePort.ts')

const port = Number(process.env.PORT ?? 3000)
const serverPort = await freePort()
const serverUrl = `http://127.0.0.1:${serverPort}`
const serverFolder = `${buildFolder}/dev-server`

let server
async function stopServer() {
  if (server?.kill()) await once(server, 'exit')
}

const bundle = nodeBundle(serverEntries, serverFolder)
const watcher = await build({ ...bundle, build: { ...bundle.build, watch: {} } })
watcher.on('event', async ({ code }) => {
  if (code !== 'BUNDLE_END') return
  await stopServer()
  const env = { PUBLIC_URL: `http://localhost:${port}`, ...process.env, PORT: serverPort, HOST: '127.0.0.1' }
  const args = ['--enable-source-maps', `${serverFolder}/main.js`, '--without-pages', ...process.argv.slice(2)]
  server = spawn(process.execPath, args, { env, stdio: 'inherit' })
})

/** Does for the pages what the server does for the built ones. */
const pages = {
  name: 'pages',
  configureServer({ middlewares }) {
    middlewares.use((request, _response, next) => {
      const [, address] = request.url.split(/[/?]/)
      const name = address === 'p' ? 'polecam' : address
      if (readdirSync('pages').includes(name)) request.url = `/pages/${name}/index.html`
      next()
    })
  },
  async transformIndexHtml(html) {
    const answer = await fetch(`${serverUrl}/settings.json`).catch(() => null)
    return answer ? withSettings(html, await answer.json()) : html
  },
}

process.env.NODE_ENV = 'development'
const proxy = { '^/(db|fn|api|accounts|files|drawio|i|e|o|kalendarz)/|^/version.json': { target: serverUrl, ws: true } }
const vite = await createServer({ plugins: [pages], clearScreen: false, server: { port, strictPort: true, proxy } })
await vite.listen()
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => stopServer().then(() => process.exit()))
