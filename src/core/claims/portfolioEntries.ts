// What agents noted beside an insured person before their office had claim cases, and the case that it becomes.
import { recordsIn } from '../database/storedValues'
import type { ClaimKindId, SprawaSzkody } from '../records/claim'
import type { Lead, LeadFields } from '../records/lead'
import type { MemberClaim, Policy, PolicyCategoryId } from '../records/policy'
import { policyCategoryOf } from '../policies/policyCategories'
import { clientPolicies, kluczPolisy, policyMembers, policyNumber, replacePolicy } from '../policies/policies'
import { readMoney } from '../readAmounts'
import { addYearsIso, daysBetweenIso } from '../time/days'
import type { Moment } from '../time/readTimes'
import { dzisIso, nowIso } from '../time/today'
import { type ClaimAuthor, nowaSprawa, uzupelnijSprawe } from './caseRecord'
import { czyOsobowa, lataPrzechowaniaDanych } from './claimKinds'

const kindsByWord: readonly [RegExp, ClaimKindId][] = [
  [/śmier|zgon|zmar/i, 'zgon'],
  [/szpital|operac|leczeni/i, 'zdrowie_szpital'],
  [/zachorow|zawał|udar|nowotw/i, 'powazne_zachorowanie'],
  [/uraz|uszczerb|wypad|złam|oparz/i, 'nnw'],
]
const kindsByPolicy: Partial<Record<PolicyCategoryId, ClaimKindId>> = {
  motor: 'komunikacja',
  property: 'mieszkanie_dom',
  travel: 'podroz',
  liability: 'oc_prywatne',
  business: 'firma',
  agri: 'rolne',
}

/** In doubt something personal, so that nobody learns more than he may. */
export function kindOfEntry({ type = '' }: MemberClaim, policy: Policy): ClaimKindId {
  const byWord = kindsByWord.find(([words]) => words.test(type))?.[1]
  return byWord ?? kindsByPolicy[policyCategoryOf(policy)] ?? 'zycie_zdarzenie'
}

export interface PortfolioEntry {
  policy: Policy
  /** The policy's place in the client's list. */
  idx: number
  person: string
  entry: MemberClaim
}

/** Those that are no case yet. */
export function entriesToMove(lead: LeadFields): PortfolioEntry[] {
  return clientPolicies(lead).flatMap((policy, idx) =>
    recordsIn(policyMembers(policy)).flatMap(({ name, claims }) =>
      recordsIn(claims)
        .filter(({ sprawaId }) => !sprawaId)
        .map((entry) => ({ policy, idx, person: name ?? '', entry })),
    ),
  )
}

/** The client's policies with each of these entries pointing to its case. */
export function withMovedEntries(lead: LeadFields, caseIds: ReadonlyMap<MemberClaim, string>): Partial<LeadFields> {
  return clientPolicies(lead).reduce<Partial<LeadFields>>((changes, policy, idx) => {
    const members = policyMembers(policy)
    if (!members.some(({ claims }) => claims?.some((entry) => caseIds.has(entry)))) return changes
    const marked = members.map((member) => ({
      ...member,
      ...(member.claims && {
        claims: member.claims.map((entry) => (caseIds.has(entry) ? { ...entry, sprawaId: caseIds.get(entry) } : entry)),
      }),
    }))
    return { ...changes, ...replacePolicy({ ...lead, ...changes }, idx, { ...policy, members: marked }) }
  }, {})
}

/** Only what was reported and not decided is still open. */
export function caseOfEntry(
  author: ClaimAuthor,
  lead: Pick<Lead, 'id' | 'name' | 'companyName' | 'orgId'>,
  { policy, idx, person, entry }: PortfolioEntry,
  now: Moment,
): SprawaSzkody {
  const rodzaj = kindOfEntry(entry, policy)
  const { date, type, opis, status, zglosDo, dataZgloszenia = '' } = entry
  const claim = nowaSprawa(
    author,
    lead,
    {
      rodzaj,
      dataZdarzenia: date,
      opis: [type, opis].filter(Boolean).join('\n'),
      poszkodowany: { klucz: '', imie: person },
      towarzystwo: entry.towarzystwo || policy.insurer,
      numerSzkodyTU: entry.numerSzkody,
      dataZgloszeniaTU: dataZgloszenia,
      dniNaZgloszenie: daysBetweenIso(zglosDo, date) ?? 0,
      polisy: [
        {
          klucz: kluczPolisy(policy, idx),
          polisaId: policy.id,
          towarzystwo: policy.insurer,
          produkt: policy.product,
          numer: policyNumber(policy),
          wybrana: true,
        },
      ],
    },
    now,
  )
  const moved: SprawaSzkody = { ...claim, zrodlo: 'portfel_migracja' }
  if (status === 'zgloszona') return moved
  const kwota = status === 'odmowa' ? 0 : (readMoney(entry.amount) ?? 0)
  const data = date || dzisIso(now)
  return uzupelnijSprawe(
    {
      ...moved,
      status: 'zamknieta',
      wyplaty: kwota > 0 ? [{ data, kwota, opis: '' }] : [],
      dataDecyzji: status || kwota > 0 ? data : '',
      zamknietoAt: nowIso(now),
      usunacDanePo: czyOsobowa(rodzaj) ? addYearsIso(dzisIso(now), lataPrzechowaniaDanych) : '',
    },
    now,
  )
}
