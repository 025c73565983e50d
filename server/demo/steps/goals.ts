import { goalsCollection, idCeluAgenta, idCeluBiura } from '@/core/database/paths'
import type { CelSprzedazy } from '@/core/records/goal'
import { calendarAddMonths } from '@/core/time/days'
import { type DemoStep, storeAll } from '../demoStep'

const months = 13
/** A year's premium that a person's share of the clients may bring in a month. */
const goalPerShare = 450

/** A year of monthly goals, rising slowly. One agent has none this month, so that a manager sees the hint to set it. */
export default {
  order: 45,
  fill({ documents, orgId, people, clock }) {
    const sellers = Object.values(people).filter(({ share }) => share >= 10)
    const goals = Array.from({ length: months }, (_, ago) => {
      const miesiac = calendarAddMonths(clock.today, -ago).slice(0, 7)
      const base = {
        orgId,
        miesiac,
        ustawil: people.manager.uid,
        zaktualizowano: clock.moment(`${miesiac}-01`, 9 * 60),
      }
      const amountFor = (share: number) => Math.round((share * goalPerShare * (1 - ago * 0.02)) / 500) * 500
      const ofAgents = sellers
        .filter((person) => ago > 0 || person !== people.agent3)
        .map(({ uid, share }): [string, CelSprzedazy] => [
          idCeluAgenta(uid, miesiac),
          { ...base, typ: 'agent', agentUid: uid, skladka: amountFor(share) },
        ])
      const ofOffice: CelSprzedazy = { ...base, typ: 'biuro', agentUid: null, skladka: amountFor(100) }
      return [...ofAgents, [idCeluBiura(orgId, miesiac), ofOffice] as const]
    })
    return storeAll(
      documents,
      goals.flat().map(([id, goal]) => [[goalsCollection, id], goal]),
    )
  },
} satisfies DemoStep
