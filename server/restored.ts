// After a restore, once, while no server runs: what waited to be sent does not go out again.
import { existsSync } from 'node:fs'
import { createServer } from './createServer'
import { openPostgres } from './database/postgres/openPostgres'
import { allJobs } from './jobs/frame/allJobs'
import { dropWaitingMessages } from './jobs/frame/afterRestore'
import { readSettings } from './settings'
import { endWith } from './startError'

process.on('uncaughtException', endWith)
// Set before .env is loaded: loadEnvFile leaves variables that already exist alone, so a TZ in
// that file doesn't replace this one.
process.env.TZ = 'Europe/Warsaw'
if (existsSync('.env')) process.loadEnvFile('.env')
const settings = readSettings(process.env)

const postgres = await openPostgres(settings, endWith)
try {
  const server = await createServer(settings, postgres.pool, { jobsByHand: true })
  const dropped = await dropWaitingMessages(server, allJobs)
  // The server goes first, as it works on the pool that postgres.close ends.
  await server.close()
  await postgres.close()
  console.log(`Messages that waited and will not go out: ${dropped}. Their senders are told. Now start KELVO.`)
} catch (error) {
  // Reached when any step of the try fails, a close included.
  await postgres.abandon()
  endWith(error)
}
process.exit()
