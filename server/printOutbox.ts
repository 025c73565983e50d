// Prints the e-mails and SMS that stayed on this server, oldest first. The server may be running.
import { existsSync } from 'node:fs'
import { openDocumentStore } from './database/openDocumentStore'
import { collectionLayouts } from './access/allRules'
import { joinPostgres } from './database/postgres/joinPostgres'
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
    `--- ${new Date(at).toISOString()}  ${channel}  ${to}  ${subject}\n${channel === 'email' ? readable(text) : text}\n`,
  )
}
if (messages.length === 0) console.log('The outbox is empty.')

await store.close()
await close()

/** The words of a mail and where its links lead. */
function readable(html: string): string {
  return html
    .slice(Math.max(0, html.indexOf('<body')))
    .replace(/<style>[^<]*/g, '')
    .replace(/<[^<>]*>/g, (tag) => {
      const address = tag.startsWith('<a ') && / href="([^"]*)/.exec(tag)?.[1]
      return address ? `\n${address} ` : ' '
    })
    .replaceAll('&amp;', '&')
    .replace(/\s+/g, (blank) => (blank.includes('\n') ? '\n' : ' '))
    .trim()
}
