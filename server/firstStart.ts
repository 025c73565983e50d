// What an empty installation gets: the owner's account, and on request the sample office.
import { randomBytes } from 'node:crypto'
import { ensureOwner } from './accounts/ensureOwner'
import { fillDemoOffice } from './demo/fillDemoOffice'
import type { Services } from './services'
import { StartError } from './startError'

const defaultDemoClients = 300

/** From `--demo` or `--demo=10000`; null without either. */
export function demoClientCount(args: string[]): number | null {
  const option = args.find((arg) => arg === '--demo' || arg.startsWith('--demo='))
  if (!option) return null
  const count = Number(option.split('=')[1] ?? defaultDemoClients)
  if (!Number.isInteger(count) || count < 1)
    throw new StartError('--demo takes a number of clients, as in --demo=10000.')
  return count
}

export async function firstStart(services: Services, demoClients: number | null, say: (line: string) => void) {
  const { settings } = services
  const demoPassword = demoClients ? (settings.DEMO_PASSWORD ?? newPassword()) : undefined
  const owner = await ensureOwner({
    ...services,
    settings: { ...settings, OWNER_PASSWORD: settings.OWNER_PASSWORD ?? demoPassword },
  })
  if (!owner) {
    if (demoClients) say('This installation is not empty, so no sample office was added.')
    return
  }

  if (owner.generatedPassword)
    say(`Sign in as ${owner.email} with this password, shown only once: ${owner.generatedPassword}`)
  else say(`The owner signs in as ${owner.email}.`)
  if (!demoClients || !demoPassword) return

  const password = settings.DEMO_PASSWORD ? 'DEMO_PASSWORD' : `this password, shown only once: ${demoPassword}`
  say(
    `The sample office's owner@, manager@, agent@, agent2@, assistant@ and director@kelvo.example sign in with ${password}`,
  )
  await fillDemoOffice(services, { owner, password: demoPassword, clientCount: demoClients, now: new Date() })
}

function newPassword(): string {
  return randomBytes(12).toString('base64url')
}
