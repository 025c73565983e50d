/*
 * Switches on the watch over needs analyses for the office and gives its recent sales a state
 * each, taken in turn from a fixed list. A state becomes a summary on the lead, and a summary with
 * an approval also becomes a full document in a collection of its own. Both come from the same
 * values, so their dates agree. One sale of an agent may get a second, corrected version, and all
 * writes go into one batch.
 */
import { dzienSprzedazyApk, type StanApk } from '@/core/leads/needsState'
import { obszaryRyzyk, ryzykaObszaru } from '@/core/needs/needsCatalogues'
import { normalizujDokumentApk } from '@/core/needs/needsDocument'
import { leadPath, needsAnalysesCollection, organizationPath } from '@/core/database/paths'
import type { NeedsSummary } from '@/core/records/lead'
import type { UstawieniaApk } from '@/core/records/organization'
import { addDaysIso, minutaMs } from '@/core/time/days'
import type { DemoClient } from '../clients/clientEvents'
import type { DemoOffice, DemoStep } from '../demoStep'
import { iddOf } from '../iddOf'

const watchedDays = 90

/** How an agent's sales stand, from the oldest on and over again. */
const turns: StanApk[] = [
  'jest',
  'brak',
  'druk_tu',
  'niewyslana',
  'jest',
  'po_sprzedazy',
  'spisana_po',
  'jest',
  'nieaktualna',
  'jest',
]

/** In days after the sale. */
const analyses: Partial<Record<StanApk, { talk: number; approval: number; isSent: boolean }>> = {
  jest: { talk: -2, approval: -1, isSent: true },
  niewyslana: { talk: -4, approval: -4, isSent: false },
  spisana_po: { talk: -1, approval: 2, isSent: true },
  po_sprzedazy: { talk: 3, approval: 3, isSent: true },
  nieaktualna: { talk: -130, approval: -129, isSent: true },
}
/**
 * Has to be at least the largest approval in the table above, here that of po_sprzedazy. Otherwise
 * an analysis could be approved in the future.
 */
const latestApproval = 3
/** The place of a sale whose analysis was corrected after it. */
const corrected = 4

/** The office watches its sales for a needs analysis, and they show every state. The newest still wait for theirs. */
export default {
  order: 30,
  async fill(office) {
    const { documents, orgId, people, clients, clock } = office
    const odKiedy = clock.workday(-watchedDays)
    const since = clock.moment(odKiedy, 9 * 60)
    const apk: UstawieniaApk = {
      pilnuj: true,
      uznajDrukTU: true,
      odKiedy,
      zmieniono: since,
      zmienil: people.manager.email,
    }
    // Days are ISO text, so comparing them as strings follows the calendar. If today is the 20th,
    // a sale on the 16th is the newest that counts: three days later is the 19th, still before
    // today.
    const sales = clients
      .map((client) => ({ client, day: dzienSprzedazyApk({ ...client.lead, id: client.id }) }))
      .filter(({ day }) => day >= odKiedy && addDaysIso(day, latestApproval) < clock.today)
      .sort((a, b) => a.day.localeCompare(b.day))

    await documents.batch((batch) => {
      batch.update(organizationPath(orgId), { apk })
      for (const agent of Object.values(people)) {
        // Places are counted for each agent separately, so everyone's oldest sale starts with the
        // first state and the eleventh starts the list again. Agents are matched as objects, not
        // by address.
        const own = sales.filter(({ client }) => client.agent === agent)
        own.forEach(({ client, day }, place) => {
          // The state brak has no row in the table and yields null, so such a lead is left
          // untouched.
          const analizaPotrzeb = summaryOf(turns[place % turns.length], client, day, office)
          if (!analizaPotrzeb) return
          batch.update(leadPath(client.id), { analizaPotrzeb })
          const version = versionOf(client, analizaPotrzeb)
          if (version)
            batch.create([needsAnalysesCollection, `${client.id}-1`], { ...version, orgId, agentUid: agent.uid })
          // Place 4 falls on the state jest, approved the day before the sale. The correction
          // keeps the document but moves the talk and the approval to two days after the sale,
          // which is still within latestApproval. An agent with fewer than five sales gets none.
          if (version && place === corrected) {
            const zatwierdzono = clock.moment(addDaysIso(day, 2), 10 * 60)
            const dane = { ...version.dane, dataRozmowy: addDaysIso(day, 2) }
            const correction = {
              leadId: client.id,
              wersja: 2,
              zatwierdzono,
              dane,
              wysylki: [],
              orgId,
              agentUid: agent.uid,
            }
            batch.create([needsAnalysesCollection, `${client.id}-2`], correction)
          }
        })
      }
    })
  },
} satisfies DemoStep

/**
 * Dates are counted from the day of the sale. For jest and a sale on 10 June, the talk is on 8
 * June, the approval on 9 June at 15:00 and the sending at 16:00. The state druk_tu returns early
 * with only the insurer's form, and without a sending the wyslano field is absent.
 */
function summaryOf(state: StanApk, { agent }: DemoClient, saleDay: string, { clock }: DemoOffice): NeedsSummary | null {
  const timeOn = (daysLater: number, hour: number) => clock.moment(addDaysIso(saleDay, daysLater), hour * 60)
  if (state === 'druk_tu') return { drukTU: { data: saleDay, kiedy: timeOn(0, 17), przez: agent.email } }
  const analysis = analyses[state]
  if (!analysis) return null
  return {
    wersja: 1,
    dataRozmowy: addDaysIso(saleDay, analysis.talk),
    zatwierdzono: timeOn(analysis.approval, 15),
    ...(analysis.isSent && { wyslano: timeOn(analysis.approval, 16) }),
  }
}

/** The approved document that the summary tells of. */
function versionOf({ id, lead, agent }: DemoClient, { dataRozmowy, zatwierdzono, wyslano }: NeedsSummary) {
  // A summary with only the insurer's form has no approval, so no document is created for it.
  if (!zatwierdzono) return null
  const [policy] = lead.policies ?? []
  // A client without a policy, or with a category that no area covers, gets the first area.
  const area = obszaryRyzyk.find(({ kategoria }) => kategoria === policy?.policyCategory) ?? obszaryRyzyk[0]
  // The same two risks serve as the client's needs and as what the recommended product covers.
  const ryzyka = ryzykaObszaru(area)
    .slice(0, 2)
    .map(([key]) => key)
  const { dane } = normalizujDokumentApk({
    forma: 'spotkanie',
    dataRozmowy,
    klient: { imieNazwisko: lead.name },
    agent: iddOf(agent),
    ryzyka,
    okres: 'rok',
    budzet: 'do200',
    rekomendacja: { towarzystwo: policy?.insurer, produkt: policy?.product, obejmuje: ryzyka },
    decyzja: 'przyjal',
    przekazanie: 'email',
  })
  const wysylki = wyslano ? [{ kanal: 'email', kiedy: wyslano, adres: lead.email ?? '' }] : []
  // Every other client has confirmed that he got it.
  const isConfirmed = wyslano && Number(lead.phone?.slice(-1)) % 2 === 0
  // The last digit of the phone decides: 4 confirms, 7 does not, and a missing phone gives NaN,
  // which never equals 0. Confirmation comes 47 minutes after the sending, so 16:00 gives 16:47.
  return {
    ...{ leadId: id, wersja: 1, zatwierdzono, dane, wysylki },
    ...(isConfirmed && {
      potwierdzenieKlienta: { kiedy: new Date(Date.parse(wyslano) + 47 * minutaMs).toISOString() },
    }),
  }
}
