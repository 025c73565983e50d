// What the client's portal gets to show. Notes, commissions and the agent's own fields never leave the server.
import type { Stored } from '@/core/database/documents'
import { clientPolicies, endingPolicies, paymentsPerYear, policyMembers, policyNumber } from '@/core/policies/policies'
import { zaokraglij2 } from '@/core/formatAmounts'
import { readMoney } from '@/core/readAmounts'
import type { WidokPaneluKlienta } from '@/core/records/clientPanel'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { addDaysIso, calendarAddMonths, daysBetweenIso } from '@/core/time/days'
import { warsawToday } from '@/core/time/today'
import type { StoredPolicy } from './panelRecords'

const endIsNearDays = 30
const instalmentIsNearDays = 14

const dayOf = (date: string | undefined) => date?.slice(0, 10) ?? ''
const amountOf = (value: unknown) => readMoney(value) ?? undefined

function isNear(day: string, today: string, days: number): boolean {
  const left = day ? daysBetweenIso(day, today) : null
  return left !== null && left >= 0 && left <= days
}

function nextInstalment({ startDate, endDate, paymentFrequency, premium }: Policy, today: string) {
  const perYear = paymentsPerYear(paymentFrequency)
  const start = dayOf(startDate)
  if (!start || perYear < 2) return null
  let data = start
  for (let n = 1; data && data < today && n <= 12 * 100; n++) data = calendarAddMonths(start, (n * 12) / perYear)
  if (data === start || (endDate && data > dayOf(endDate)) || !isNear(data, today, instalmentIsNearDays)) return null
  return { data, kwota: zaokraglij2((readMoney(premium) ?? 0) / perYear) }
}

export function clientView(
  lead: LeadFields,
  ownPolicies: readonly Stored<StoredPolicy>[],
  today = warsawToday(),
): WidokPaneluKlienta {
  const sold = clientPolicies(lead)
    .map((policy, index) => ({ policy, klucz: policy.id || `p${index}` }))
    .filter(({ policy: { insurer, startDate, endDate, policyStatus } }) =>
      Boolean(insurer?.trim() && (startDate || endDate) && policyStatus !== 'resignation'),
    )

  const zgloszenia = sold.flatMap(({ policy, klucz }) =>
    policyMembers(policy).flatMap(({ name = '', claims = [] }) =>
      claims.flatMap(({ status, type, date, dataZgloszenia, amount }) =>
        status
          ? {
              polisa: klucz,
              osoba: name,
              rodzaj: type,
              data: dayOf(dataZgloszenia || date),
              status,
              kwota: amountOf(amount),
            }
          : [],
      ),
    ),
  )
  const pilne: WidokPaneluKlienta['pilne'] = zgloszenia
    .filter(({ status }) => status === 'zgloszona')
    .map(({ polisa, data }) => ({ typ: 'zgloszenie', polisa, data }))
  const ending = endingPolicies(lead, today, addDaysIso(today, endIsNearDays))
  for (const { policy, klucz: polisa } of sold) {
    const end = ending.find((one) => one.policy === policy)?.endDate
    if (end) pilne.push({ typ: 'koniec', polisa, data: end })
    const instalment = nextInstalment(policy, today)
    if (instalment) pilne.push({ typ: 'rata', polisa, ...instalment })
  }

  return {
    pilne,
    zgloszenia,
    polisy: [
      ...sold.map(({ policy, klucz }) => ({
        klucz,
        towarzystwo: policy.insurer ?? '',
        produkt: policy.product ?? '',
        zrodlo: policy.zPaneluKlienta ? ('klient' as const) : ('portfel' as const),
        numer: policyNumber(policy),
        od: dayOf(policy.startDate),
        do: dayOf(policy.endDate),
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
