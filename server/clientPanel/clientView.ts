// What the client's portal gets to show. Notes, commissions and the agent's own fields never leave the server.
import type { Stored } from '@/core/database/documents'
import { czyOsobowa } from '@/core/claims/claimKinds'
import { etykietaRodzaju } from '@/core/claims/claimWording'
import { entriesToMove, kindOfEntry } from '@/core/claims/portfolioEntries'
import { clientPolicies, isGroupPolicy, paymentsPerYear, policyMembers, policyNumber } from '@/core/policies/policies'
import { endingPolicies, endsSoonDays, lastDaysOf } from '@/core/policies/renewals'
import { zaokraglij2 } from '@/core/amounts/formatAmounts'
import { readMoney } from '@/core/amounts/readAmounts'
import type { WidokPaneluKlienta } from '@/core/records/clientPanel'
import type { ClaimKindId, SprawaSzkody } from '@/core/records/claim'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { addDaysIso, calendarAddMonths, daysBetweenIso } from '@/core/time/days'
import { translate } from '@/core/texts/text'
import { warsawToday } from '@/core/time/today'
import type { StoredPolicy } from './panelRecords'

const instalmentIsNearDays = 14

/**
 * A missing date becomes the empty string, which the code below reads as no date.
 */
const dayOf = (date: string | undefined) => date?.slice(0, 10) ?? ''
const amountOf = (value: unknown) => readMoney(value) ?? undefined

/**
 * Both ends count: today itself is near, and so is the day exactly that many days ahead. An empty
 * day is not.
 */
function isNear(day: string, today: string, days: number): boolean {
  const left = day ? daysBetweenIso(day, today) : null
  return left !== null && left >= 0 && left <= days
}

/**
 * Finds the first due day that is not before today, stepping 12 / perYear months from the start. A
 * monthly policy from 2025-12-10 seen on 2026-03-05 begins at n = 2, which gives 2026-02-10, and
 * one more step gives 2026-03-10. Fewer than two payments a year, an unknown start or a policy
 * already over give null.
 */
function nextInstalment({ startDate, endDate, paymentFrequency, premium }: Policy, today: string) {
  const perYear = paymentsPerYear(paymentFrequency)
  const start = dayOf(startDate)
  if (!start || perYear < 2 || (endDate && dayOf(endDate) < today)) return null
  const months = 12 / perYear
  const years = Number(today.slice(0, 4)) - Number(start.slice(0, 4))
  // Counted from a month before today's, else a policy from long ago would take long.
  let n = Math.max(0, Math.floor((years * 12 + Number(today.slice(5, 7)) - Number(start.slice(5, 7)) - 1) / months))
  // Each day is counted from the start and not from the one before, so a short month shifts no
  // later instalment.
  let data = calendarAddMonths(start, n * months)
  while (data && data < today) data = calendarAddMonths(start, ++n * months)
  // The payment on the first day itself is not announced, nor one after the last day.
  if (data === start || (endDate && data > dayOf(endDate)) || !isNear(data, today, instalmentIsNearDays)) return null
  return { data, kwota: zaokraglij2((readMoney(premium) ?? 0) / perYear) }
}

/** A case as the portal tells it: of a personal one not even the kind. One that is a draft or came to nothing is none. */
function stateOf({ status, kwoty }: SprawaSzkody): string {
  // What was noted as paid on a policy may have been a part.
  if (status === 'odmowa' || status === 'zgloszona') return status
  if (kwoty.wyplacona > 0) return 'wyplacona'
  // Nothing was paid here. The empty string makes clientView drop the case, while a status not
  // named above passes as reported.
  return status === 'robocza' || status === 'zamknieta' ? '' : 'zgloszona'
}

const shownKind = (kind: ClaimKindId) => translate(czyOsobowa(kind) ? 'szkody.karta.osobowa' : etykietaRodzaju(kind))

export function clientView(
  lead: LeadFields,
  ownPolicies: readonly Stored<StoredPolicy>[],
  cases: readonly SprawaSzkody[],
  today = warsawToday(),
): WidokPaneluKlienta {
  // Goes by position with the policies of clientPolicies, so the two are joined by index before
  // the filter shortens the list.
  const lastDays = lastDaysOf(lead)
  const sold = clientPolicies(lead)
    .map((policy, index) => ({ policy, klucz: policy.id || `p${index}`, endDate: lastDays[index] }))
    .filter(({ policy: { insurer, startDate, endDate, policyStatus } }) =>
      Boolean(insurer?.trim() && (startDate || endDate) && policyStatus !== 'resignation'),
    )

  // Keyed by the policy object itself, so that a policy without an id is found too. An entry whose
  // policy was filtered out finds no key and is left out.
  const keys = new Map(sold.map(({ policy, klucz }) => [policy, klucz]))
  const byId = new Map(sold.map(({ policy, klucz }) => [policy.id, klucz]))
  // In a Map the last one set stays. Turned round, the first policy of several with one number
  // wins.
  const byNumber = new Map(sold.toReversed().map(({ policy, klucz }) => [policyNumber(policy), klucz]))

  // A company's portal is read by somebody who works there: the health of its people is none of his business.
  const isKept = (kind: ClaimKindId, policy: Policy | undefined) => czyOsobowa(kind) && isGroupPolicy(lead, policy)
  const entries = entriesToMove(lead).flatMap(({ policy, person, entry }) => {
    const polisa = keys.get(policy)
    const { status, date, dataZgloszenia, amount } = entry
    const kind = kindOfEntry(entry, policy)
    if (!status || polisa === undefined || isKept(kind, policy)) return []
    const rodzaj = shownKind(kind)
    return { polisa, osoba: person, rodzaj, data: dayOf(dataZgloszenia || date), status, kwota: amountOf(amount) }
  })
  const reported = cases.flatMap((claim) => {
    // A deleted case is treated like one without a state.
    const status = claim.deleted ? '' : stateOf(claim)
    if (!status) return []
    const chosen = claim.polisy?.find(({ wybrana }) => wybrana)
    // The chosen policy's number counts only when it has no id. An id that is not among the sold
    // ones gives no policy rather than a match by number, and the case goes on without one.
    const polisa = chosen?.polisaId ? byId.get(chosen.polisaId) : chosen?.numer && byNumber.get(chosen.numer)
    if (isKept(claim.rodzaj, sold.find(({ klucz }) => klucz === polisa)?.policy)) return []
    return {
      polisa: polisa || '',
      osoba: claim.poszkodowany?.imie ?? '',
      rodzaj: shownKind(claim.rodzaj),
      data: claim.dataZgloszeniaTU || claim.dataZdarzenia,
      status,
      kwota: claim.kwoty.wyplacona || undefined,
    }
  })
  const zgloszenia = [...entries, ...reported]
  const pilne: WidokPaneluKlienta['pilne'] = zgloszenia
    .filter(({ status }) => status === 'zgloszona')
    .map(({ polisa, data }) => ({ typ: 'zgloszenie', polisa, data }))
  // Looked up below by the same policy object, so the loop must not ask with a copy.
  const ending = new Map(
    endingPolicies(lead, today, addDaysIso(today, endsSoonDays)).map(({ policy, endDate }) => [policy, endDate]),
  )
  for (const { policy, klucz: polisa, endDate } of sold) {
    const end = ending.get(policy)
    if (end) pilne.push({ typ: 'koniec', polisa, data: end })
    // The worked-out last day replaces the policy's own, which may be missing. A renewed car
    // policy from 2024-12-10 thus ends on 2025-12-09 and yields no more instalments.
    const instalment = nextInstalment({ ...policy, endDate }, today)
    if (instalment) pilne.push({ typ: 'rata', polisa, ...instalment })
  }

  // Fields are picked by name, so one added to the lead's policies stays on the server until it is
  // listed here.
  return {
    pilne,
    zgloszenia,
    polisy: [
      ...sold.map(({ policy, klucz, endDate }) => ({
        klucz,
        towarzystwo: policy.insurer ?? '',
        produkt: policy.product ?? '',
        zrodlo: policy.zPaneluKlienta ? ('klient' as const) : ('portfel' as const),
        numer: policyNumber(policy),
        od: dayOf(policy.startDate),
        do: dayOf(endDate),
        suma: amountOf(policy.sumInsured),
        skladka: amountOf(policy.premium),
        osoby: policyMembers(policy).flatMap(({ name }) => (name ? { imie: name } : [])),
        umowy: (policy.owu?.dodatki ?? []).map(({ nazwa, suma, stawka }) => ({
          nazwa,
          suma: suma ?? undefined,
          stawka: stawka ?? undefined,
        })),
      })),
      ...ownPolicies.map((policy) => ({
        klucz: policy.id,
        towarzystwo: policy.towarzystwo ?? '',
        produkt: policy.produkt ?? '',
        zrodlo: 'klient' as const,
        numer: policy.numer ?? '',
        od: dayOf(policy.od),
        do: dayOf(policy.do),
        suma: policy.suma ?? undefined,
        skladka: policy.skladka ?? undefined,
        osoby: (policy.osoby ?? []).map((imie) => ({ imie })),
        umowy: [],
      })),
    ],
  }
}
