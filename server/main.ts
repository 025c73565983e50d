// Starts KELVO:  main.js [--demo[=<clients>]] [--without-pages]
import { existsSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { errorCode } from '@/core/userError'
import { answerMeanwhile } from './answerMeanwhile'
import { createServer } from './createServer'
import { openPostgres } from './database/postgres/openPostgres'
import { demoClientCount, firstStart } from './firstStart'
import { freePort } from './freePort'
import { readSettings, type Settings } from './settings'
import { endWith, StartError } from './startError'

async function settingsWithFreePort(): Promise<Settings> {
  if (existsSync('.env')) process.loadEnvFile('.env')
  const { PORT, HOST } = readSettings(process.env)
  try {
    return readSettings({ ...process.env, PORT: String(await freePort(PORT, HOST)) })
  } catch (error) {
    if (errorCode(error) === 'EADDRINUSE') throw new StartError(`Port ${PORT} is taken: set PORT to another one.`)
    throw new StartError(`Nothing can listen on ${HOST}:${PORT} (${errorCode(error)}): check HOST and PORT.`)
  }
}

async function start(args: string[]): Promise<void> {
  const demoClients = demoClientCount(args)
  const settings = await settingsWithFreePort()
  const clientFolder = args.includes('--without-pages')
    ? undefined
    : fileURLToPath(new URL('../client', import.meta.url))

  const postgres = await openPostgres(settings, endWith)
  try {
    const stopAnswering = await answerMeanwhile(settings)
    const server = await createServer(settings, postgres.pool, { clientFolder })
    await firstStart(server, demoClients, console.log)
    await stopAnswering()
    await server.app.listen({ port: settings.PORT, host: settings.HOST })
    onStopSignal(() => server.close().finally(postgres.close))
  } catch (error) {
    await postgres.abandon()
    throw error
  }

  if (settings.OUTBOX === 'on' && !(settings.SMTP_URL && settings.SMS_KEY)) {
    console.log('Without SMTP_URL and SMS_KEY, e-mail and SMS do not leave this server: `npm run outbox` shows them.')
  }
  console.log(`KELVO: ${settings.PUBLIC_URL}`)
}

/** Ctrl+C arrives twice, from the terminal and through npm; the second must not cut the first short. */
function onStopSignal(stop: () => Promise<void>): void {
  let stopping: Promise<void> | undefined
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.on(signal, () => (stopping ??= stop().finally(() => process.exit())))
  }
}

// The days and hours that it writes and reckons with are those of the people it serves, wherever the machine stands.
process.env.TZ = 'Europe/Warsaw'
await start(process.argv.slice(2)).catch(endWith)
