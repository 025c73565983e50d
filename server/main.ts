// Starts KELVO:  main.js [--demo[=<clients>]] [--without-pages]
import { existsSync, readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { parseEnv } from 'node:util'
import { isLocalAddress } from '@/core/texts/links'
import { errorCode } from '@/core/texts/userError'
import { answerMeanwhile } from './answerMeanwhile'
import { createServer } from './createServer'
import { openPostgres } from './database/postgres/openPostgres'
import { demoClientCount, firstStart } from './firstStart'
import { freePort } from './freePort'
import { readSettings, sendsMail, sendsSms, type Settings, unknownSettings } from './settings'
import { endWith, StartError } from './startError'

/**
 * Variables already set in the environment win over the same names in the file, as `loadEnvFile`
 * leaves them alone. The file is parsed a second time because `process.env` also holds the
 * machine's own variables, which would all be reported as unknown.
 */
function readEnvFile(): void {
  if (!existsSync('.env')) return
  process.loadEnvFile('.env')
  const unknown = unknownSettings(Object.keys(parseEnv(readFileSync('.env', 'utf8'))))
  if (unknown.length > 0) console.warn(`Unknown settings in .env, without effect: ${unknown.join(', ')}`)
}

/**
 * Reads the settings twice: the first pass gives the wanted PORT and HOST, the second the same
 * settings with the port that `freePort` came back with. `process.env.PORT` keeps its old value,
 * so use the returned settings.
 */
async function settingsWithFreePort(): Promise<Settings> {
  readEnvFile()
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
  // Found from the place of the running module, whereas `.env` is looked up in the working
  // directory.
  const clientFolder = args.includes('--without-pages')
    ? undefined
    : fileURLToPath(new URL('../client', import.meta.url))

  // Stands before the `try`, since `abandon` needs an opened database.
  const postgres = await openPostgres(settings, endWith)
  try {
    const stopAnswering = await answerMeanwhile(settings)
    const server = await createServer(settings, postgres.pool, { clientFolder })
    await firstStart(server, demoClients, console.log)
    // Has to be over before `listen`, which takes the port of the same settings. `firstStart` is
    // done by then too, so the app's first request comes after it.
    await stopAnswering()
    await server.app.listen({ port: settings.PORT, host: settings.HOST })
    onStopSignal(() => {
      postgres.expectEnd()
      // `finally` closes the database after the server, even when closing the server fails.
      return server.close().finally(postgres.close)
    })
  } catch (error) {
    await postgres.abandon()
    throw error
  }

  const outbox = settings.OUTBOX === 'on' ? ': `npm run outbox` shows what would have been.' : '.'
  if (!sendsMail(settings)) console.log(`Without SMTP_URL no e-mail is sent${outbox}`)
  if (settings.SMTP_URL && !settings.MAIL_FROM) {
    console.log(
      'Without MAIL_FROM e-mails name no address of yours: many are refused, and what comes back reaches nobody.',
    )
  }
  if (!sendsSms(settings)) console.log(`Without SMS_KEY no SMS is sent${outbox}`)
  if (isLocalAddress(settings.PUBLIC_URL)) {
    console.log(
      `Links in offers, invitations and messages open on this machine only: PUBLIC_URL is ${settings.PUBLIC_URL}.`,
    )
  }
  console.log(`KELVO: ${settings.PUBLIC_URL}`)
}

/** Ctrl+C arrives twice, from the terminal and through npm; the second must not cut the first short. */
function onStopSignal(stop: () => Promise<void>): void {
  // Keeps the first signal's promise: `??=` calls `stop` once, and a later signal finds it set and
  // does nothing. The process exits even if `stop` rejects.
  let stopping: Promise<void> | undefined
  for (const signal of ['SIGINT', 'SIGTERM']) {
    process.on(signal, () => (stopping ??= stop().finally(() => process.exit())))
  }
}

// The days and hours that it writes and reckons with are those of the people it serves, wherever the machine stands.
process.env.TZ = 'Europe/Warsaw'
await start(process.argv.slice(2)).catch(endWith)
