// Prints the e-mails and SMS that stayed on this server, oldest first. The server may be running.
import { existsSync } from 'node:fs'
import { openDocumentStore } from './database/openDocumentStore'
import { collectionLayouts } from './access/allRules'
import { joinPostgres } from './database/postgres/joinPostgres'
import { mailText } from './providers/mailText'
import { readOutbox } from './providers/outbox'
import { publicSettingsOf, readSettings } from './settings'
import { endWith } from './startError'
import { applyPublicSettings } from '@/core/settings'

process.on('uncaughtException', endWith)
if (existsSync('.env')) process.loadEnvFile('.env')
const settings = readSettings(process.env)
applyPublicSettings(publicSettingsOf(settings))

const { pool, close } = await joinPostgres(settings)
const store = await openDocumentStore({ pool, layouts: collectionLayouts, followers: [] })

const messages = await readOutbox(store.asServer)
for (const { at, channel, to, subject = '', text } of messages.toReversed()) {
  console.log(
    `--- ${new Date(at).toISOString()}  ${channel}  ${to}  ${subject}\n${channel === 'email' ? mailText(text) : text}\n`,
  )
}
if (messages.length === 0) console.log('The outbox is empty.')

await store.close()
await close()
