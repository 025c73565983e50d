// What the administrators should hear of at once: by push, or where that reaches no device, by mail.
import { z } from 'zod'
import { where } from '@/core/database/documents'
import { escapeHtml } from '@/core/texts/escapeHtml'
import { dataPath, usersCollection } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { czyRolaMenadzera } from '@/core/people/roles'
import type { TextValues, Translate } from '@/core/texts/text'
import { reach } from '../../../reach'
import { say, sayTo } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'
import { enforceThrottle, perHour } from '../../frame/throttle'

const detail = z.coerce
  .string()
  .transform((text) => text.slice(0, 500))
  .default('—')

export const alarm = z.object({
  rodzaj: z.enum(['eksport', 'bot']),
  dane: z.object({ liczba: detail, tekst: detail }),
})

const wordingKeys = {
  eksport: ['server.alarms.eksport', 'server.alarms.eksportBody'],
  reklamacja: ['server.alarms.reklamacja', 'server.alarms.reklamacjaBody'],
  bot: ['server.alarms.bot', 'server.alarms.botBody'],
}

interface Alarm {
  rodzaj: keyof typeof wordingKeys
  dane: TextValues
}

export async function raiseAlarm(call: Call<'signed-in'>, { rodzaj, dane }: Alarm): Promise<void> {
  const { caller, settings } = call
  await enforceThrottle(call, ['alarm', rodzaj, caller.uid], perHour(20))
  const words = (t: Translate) => wordingKeys[rodzaj].map((key) => t(key, { ...dane, who: caller.email }))

  const managers = rodzaj === 'eksport' ? await managersOf(call) : []
  const addresses = [...new Set([...settings.SUPER_ADMIN_EMAILS, ...managers])].filter(
    (email) => email !== caller.email,
  )
  const outcomes = await Promise.all(addresses.map((email) => alert(call, email, words)))
  if (outcomes.length > 0 && outcomes.every((outcome) => outcome === 'nobody')) {
    throw new Refusal(502, say('server.alarms.reachedNobody'))
  }
}

async function managersOf({ caller, documents }: Call<'signed-in'>): Promise<string[]> {
  if (!caller.office) return []
  const staff = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', caller.office)])
  return staff.filter((person) => czyRolaMenadzera(person) && !person.isBlocked).map(({ email }) => email)
}

async function alert(call: Call<'signed-in'>, email: string, words: (t: Translate) => string[]) {
  const [person] = await call.documents.list<UserProfile>(dataPath(usersCollection), [where('email', '==', email)])
  const [title, body] = words(sayTo(person))
  const byMail = { to: email, subject: `KELVO: ${title}`, html: `<p>${escapeHtml(body)}</p>` }
  return reach(call, person, { type: 'OPEN_LOGS', title, body, sound: true }, { byMail })
}
