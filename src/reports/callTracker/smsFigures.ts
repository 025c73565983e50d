import { toLowerTrimmed } from '@/core/contact/emails'
import type { Lead } from '@/core/records/lead'
import { msPerDay } from '@/core/time/days'
import { eventsOf, type NotedEvent } from '../leadDigest'
import { procentZaokraglony } from '../statistics'
import type { TrackedCall } from './callFigures'

export interface SentSms<L = Lead> {
  id: string
  ms: number
  lead: L
  content: string
}

export interface SmsEffect {
  answered: boolean
  /** The status rose. */
  rose: boolean
  before: string | null
  after: string | null
}

const effectMs = 2 * msPerDay

/** The newest first; of one author, or of everybody. */
export function sentSms<L extends Lead>(leads: readonly L[], author: string | null): SentSms<L>[] {
  const found = leads.flatMap((lead) =>
    eventsOf(lead)
      .filter(
        ({ ms, entry, what }) =>
          what.includes('sms') && !Number.isNaN(ms) && (author === null || toLowerTrimmed(entry.user) === author),
      )
      .map(({ ms, entry }) => ({ id: entry.id, ms, lead, content: entry.content })),
  )
  return found.sort((one, other) => other.ms - one.ms)
}

const statusOrder = ['Nowy', 'W obsłudze', 'Kontakt', 'Umówiony', 'Spotkanie odbyte', 'Polisa sprzedana']

function statusIn({ entry }: NotedEvent): string | null {
  return /status.*?na:?\s*([^.\n]+)/is.exec(entry.content ?? '')?.[1].trim() ?? null
}

/** What followed within two days; null when nothing did. */
export function smsEffect({ ms: sent, lead }: SentSms, callsOfLead: readonly TrackedCall[] = []): SmsEffect | null {
  const isSoonAfter = (ms: number) => ms > sent && ms <= sent + effectMs
  const answered = callsOfLead.some(({ ms, wynik }) => wynik === 'odebral' && isSoonAfter(ms))

  const changes = eventsOf(lead)
    .filter(({ entry, ms }) => entry.type === 'status' && !Number.isNaN(ms))
    .sort((one, other) => one.ms - other.ms)
  const next = changes.find(({ ms }) => isSoonAfter(ms))
  const last = changes.findLast(({ ms }) => ms < sent)
  const after = next ? statusIn(next) : null
  const before = after && last ? statusIn(last) : null
  const rose = !!after && !!before && statusOrder.indexOf(after) > statusOrder.indexOf(before)
  return answered || rose ? { answered, rose, before, after } : null
}

export interface SmsStats {
  total: number
  zEfektem: number
  skutecznosc: number
  odebrania: number
  statusy: number
  uniqueLeads: number
}

export function smsStatsOf(items: readonly { sms: SentSms; effect: SmsEffect | null }[]): SmsStats {
  const zEfektem = items.filter(({ effect }) => effect).length
  return {
    total: items.length,
    zEfektem,
    skutecznosc: procentZaokraglony(zEfektem, items.length),
    odebrania: items.filter(({ effect }) => effect?.answered).length,
    statusy: items.filter(({ effect }) => effect?.rose).length,
    uniqueLeads: new Set(items.map(({ sms }) => sms.lead.id)).size,
  }
}

const shownLength = 100

/** The message without the words before it. */
export function smsText(content: string): string {
  const text = (/SMS \(Pilot\):(.*)$/s.exec(content) ?? /SMS:(.*)$/s.exec(content))?.[1].trim() ?? content
  return text.length > shownLength ? `${text.slice(0, shownLength)}…` : text
}
