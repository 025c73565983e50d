import { leadPath } from '@/core/paths'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { minutaMs } from '@/core/time/days'
import type { DemoStep } from '../demoStep'

const texts = [
  'Dzień dobry, próbowałam się dodzwonić w sprawie ubezpieczenia. Kiedy mogę zadzwonić?',
  'Dzień dobry, czy jutro przed południem będzie dobry moment na krótką rozmowę?',
  'Nie udało się połączyć. Proszę o wiadomość, o której godzinie mam zadzwonić.',
]

/** After some of the calls that nobody answered; what came next in the client's history shows whether it helped. */
export default {
  order: 48,
  async fill({ documents, clients, random }) {
    const histories = clients.flatMap(({ id, lead, agent }) => {
      const place = lead.history.findIndex(({ type, content }) => type === 'call' && /nie odebrał/.test(content))
      if (place < 0 || place === lead.history.length - 1 || random.chance(0.4)) return []
      const sentAt = new Date(Date.parse(lead.history[place].date) + 3 * minutaMs)
      const text = `💬 WYSŁANO WIADOMOŚĆ SMS (Pilot): ${random.pick(texts)}`
      const entry = { ...makeHistoryEntry('email', text, agent.email, sentAt), id: random.id() }
      return [{ id, history: lead.history.toSpliced(place + 1, 0, entry) }]
    })
    await documents.batch((batch) => {
      for (const { id, history } of histories) batch.update(leadPath(id), { history })
    })
  },
} satisfies DemoStep
