// What the detector notes on a client's policies. Each finds the policy as it is stored by then.
import { whoseDeadline } from '@/core/claims/deadlineMirrors'
import type { Path, Transaction } from '@/core/database/documents'
import { newHardDeadline } from '@/core/secretariat/hardDeadlines'
import { hardDeadlinesCollection, leadPath } from '@/core/database/paths'
import { clientPolicies } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import type { OwuPolisy, Policy } from '@/core/records/policy'
import type { Adviser, Author } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { type Database, newDocumentId, runTransaction } from '@/platform/database'
import { writtenFor } from '@/platform/language'
import type { WynikPolisyWykrywacza } from '@/terms/detector/policzSwiadczenia'
import { czyZdarzenieRodziny, type ZdarzenieKlienta } from '@/terms/detector/zdarzenie'
import { dopiszSzkodeOsobie, ustawOwuPolisy } from '@/terms/policyTerms'
import { informacjeZgloszeniaZOwu, nowyWpisZPomocnika, terminZgloszeniaZOwu } from '@/terms/reportingRules'
import { nazwaZdarzenia } from './eventForm'

type Change = (stored: Lead, policy: Policy, tx: Transaction) => Partial<Lead> | null

function changePolicy(db: Database, shown: Lead, index: number, change: Change): Promise<void> {
  const path: Path = leadPath(shown.id)
  const policy = clientPolicies(shown)[index]
  return runTransaction(db, async (tx) => {
    const changes = change(await tx.read<Lead>(path), policy, tx)
    if (!changes) throw new Error('brak polisy')
    tx.update(path, changes)
  })
}

export function zapiszProduktPolisy(db: Database, lead: Lead, index: number, patch: OwuPolisy): Promise<void> {
  return changePolicy(db, lead, index, (stored, policy) => ustawOwuPolisy(stored, policy, patch))
}

interface Reporter {
  author: Author
  adviser: Adviser
}

export interface Dopisane {
  /** The last day to report, of which the client's adviser will be reminded. Empty when the terms name none. */
  zglosDo: string
}

/**
 * Notes the event beside the insured person, and has the client's adviser reminded to report it in time: both at once, since the
 * entry may become a case the next moment, which takes the reminder over.
 */
export async function dopiszZdarzenieDoPortfela(
  db: Database,
  { author, adviser }: Reporter,
  lead: Lead,
  event: ZdarzenieKlienta,
  { polisa, dane, inneWydanie }: WynikPolisyWykrywacza,
): Promise<Dopisane> {
  const termin = informacjeZgloszeniaZOwu(dane, polisa.kategoria, inneWydanie)?.termin
  const zglosDo = terminZgloszeniaZOwu(event.data, termin)
  const entry = nowyWpisZPomocnika({
    dataZdarzenia: event.data,
    rodzaj: nazwaZdarzenia(event.rodzaje),
    osobowa: true,
    towarzystwo: polisa.towarzystwo,
    zglosDoData: zglosDo,
  })
  const clientName = lead.name || lead.companyName || ''
  if (!czyZdarzenieRodziny(event) && event.osoba === lead.name?.trim()) entry.oKliencie = true
  const reminder =
    zglosDo &&
    (await writtenFor(adviser, () => ({
      orgId: lead.orgId ?? '',
      ownerUid: adviser.uid,
      ownerEmail: adviser.email,
      leadId: lead.id,
      leadName: clientName,
      title: `${translate('szkody.wykrywacz.terminTytul')}: ${whoseDeadline(clientName, event.osoba, polisa.towarzystwo)}`,
      kind: 'szkoda' as const,
      date: zglosDo,
      consequence: translate('szkody.pomocnik.skutek'),
      notes: termin?.cytat ?? '',
      actorEmail: author.email,
      wpisId: entry.id,
    })))
  await changePolicy(db, lead, polisa.idx, (stored, policy, tx) => {
    if (reminder) tx.create([hardDeadlinesCollection, newDocumentId()], newHardDeadline(reminder))
    return dopiszSzkodeOsobie(stored, policy, event.osoba, entry)
  })
  return { zglosDo }
}
