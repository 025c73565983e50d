/*
 * Adds traces of written contact to leads that earlier steps have stored. Text messages follow an
 * unanswered call, mails follow a change of status, and some of those who declined get a refusal
 * of contact. Everything is worked out from the histories in memory, which stay unchanged, and is
 * then written in one batch.
 */
import { leadPath } from '@/core/database/paths'
import { contactAnswer, contactConsentQuestion } from '@/core/leads/consents'
import { makeHistoryEntry, whatOf } from '@/core/leads/leadHistory'
import type { HistoryEntry } from '@/core/records/lead'
import { minutaMs } from '@/core/time/days'
import type { DemoStep } from '../demoStep'

const texts = [
  'Dzień dobry, próbowałam się dodzwonić w sprawie ubezpieczenia. Kiedy mogę zadzwonić?',
  'Dzień dobry, czy jutro przed południem będzie dobry moment na krótką rozmowę?',
  'Nie udało się połączyć. Proszę o wiadomość, o której godzinie mam zadzwonić.',
]

/** Who said no altogether: one in so many of those who declined. */
const refusing = 4

/** SMS after some of the calls that nobody answered, mails after some talks, and a few who want neither. */
export default {
  order: 48,
  async fill({ documents, clients, random }) {
    // Takes the first unanswered call and puts the text right after it, three minutes later. A
    // call that ends the history is passed over, so an inserted text is never the newest entry.
    const texted = clients.flatMap(({ id, lead, agent }) => {
      const place = lead.history.findIndex((entry) => whatOf(entry).includes('noAnswer'))
      if (place < 0 || place === lead.history.length - 1 || random.chance(0.4)) return []
      const sentAt = new Date(Date.parse(lead.history[place].date) + 3 * minutaMs)
      const text = `💬 WYSŁANO WIADOMOŚĆ SMS (Pilot): ${random.pick(texts)}`
      const entry = { ...makeHistoryEntry('email', text, agent.email, sentAt), id: random.id() }
      return [{ id, history: lead.history.toSpliced(place + 1, 0, { ...entry, what: ['sms'] }) }]
    })
    // Both lists hold whole histories built from the same original. A client in both would keep
    // only the entry written last, so those with a text get no mail.
    const isTexted = new Set(texted.map(({ id }) => id))
    // The mail is dated halfway between the last status entry and the one after it: between 10:00
    // and 14:00 it falls at 12:00. Without a following entry there is no such moment, and the
    // client is skipped.
    const mailed = clients.flatMap(({ id, lead, agent }) => {
      const place = lead.history.findLastIndex(({ type }) => type === 'status')
      const next = lead.history[place + 1]
      if (place < 0 || !next || !lead.email || isTexted.has(id)) return []
      const sentAt = new Date((Date.parse(lead.history[place].date) + Date.parse(next.date)) / 2)
      const text = `📧 WYSŁANO WIADOMOŚĆ E-MAIL (Kliknięcie w adres: ${lead.email})`
      const entry: HistoryEntry = { ...makeHistoryEntry('system', text, agent.email, sentAt), what: ['mail'] }
      return [{ id, history: lead.history.toSpliced(place + 1, 0, entry) }]
    })
    // Counting starts after the first filter, so places 0, 4 and 8 are taken among those who
    // declined and have an address. Nine of them give three refusals.
    const refused = clients
      .filter(({ lead }) => lead.status === 'Niezainteresowany' && lead.email)
      .filter((_client, place) => place % refusing === 0)
    // A client may get both a history and a refusal here; the two updates touch different fields.
    // The refusal takes the date of his last history entry, so that history must not be empty.
    await documents.batch((batch) => {
      for (const { id, history } of [...texted, ...mailed]) batch.update(leadPath(id), { history })
      for (const { id, lead, agent } of refused) {
        const saidAt = new Date(lead.history.at(-1)!.date)
        const zgodaKontakt = contactAnswer(false, contactConsentQuestion, agent, saidAt)
        batch.update(leadPath(id), { zgodaKontakt })
      }
    })
  },
} satisfies DemoStep
