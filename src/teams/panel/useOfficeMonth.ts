import { useEffect, useMemo, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { czyOchronaDanych } from '@/core/leads/maskLead'
import { stawkaBiura } from '@/core/people/structurePolicy'
import { getSoldCategories } from '@/core/policies/policyCategories'
import type { CelSprzedazy } from '@/core/records/goal'
import type { CallEvent, Lead } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { kluczMiesiaca, zakresMiesiaca } from '@/core/time/periods'
import { errorMessage } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { grupujCeleWgMiesiaca } from '@/reports/goals/goalsByMonth'
import { loadCalls } from '@/reports/loadCalls'
import { obliczSprzedazPoProduktach, type SprzedazProduktow } from '@/reports/salesByProduct'
import { indeksLudzi, sellerOf } from '@/reports/statistics'
import { callsNeededFrom, resultPeriods } from '@/reports/team/periods'
import { obliczWynikiZespolu } from '@/reports/team/teamResults'

interface Options {
  orgId: string
  /** Whoever looks: he may read the notes of his own clients. */
  email: string
  office: Organization | null
  people: readonly Stored<UserProfile>[]
  /** The office's clients with their histories; null until they have come. */
  karty: readonly Lead[] | null
  /** Null until they have come: the month is counted once, and not for each thing that arrives. */
  cele: readonly CelSprzedazy[] | null
  teraz: number
  /** 0 is the current month, -1 the one before. */
  przesuniecie: number
}

/** The people as the figures need them. A new list only when one of them has changed in that. */
function useOfficePeople(people: readonly Stored<UserProfile>[], orgId: string) {
  const described = people
    .filter((person) => person.orgId === orgId)
    .map(({ id, email, name, role, createdAt, isBlocked, blockedAt, rowPreferences }) => ({
      osoba: { id, email, name, role, orgId, createdAt, isBlocked, blockedAt },
      profil: getSoldCategories(rowPreferences),
    }))
  const key = JSON.stringify(described)
  return useMemo(() => JSON.parse(key) as typeof described, [key])
}

interface Calls {
  orgId: string
  zdarzenia: Stored<CallEvent>[]
  blad: boolean
}

/**
 * Those that this month and the one before need, so that changing between them asks for nothing. Read anew with `teraz`;
 * until then the former ones stay, also into a new month, since the screen closes what somebody types when it has none.
 */
function useCalls(orgId: string, since: number, teraz: number) {
  const [calls, setCalls] = useState<Calls | null>(null)

  useEffect(() => {
    let isWanted = true
    const deliver = (zdarzenia: Stored<CallEvent>[], blad: boolean) => isWanted && setCalls({ orgId, zdarzenia, blad })
    loadCalls(db, { orgId, since }).then(
      (events) => deliver(events, false),
      (error: unknown) => {
        console.warn('[Panel zespołu] Tracker:', errorMessage(error))
        deliver([], true)
      },
    )
    return () => {
      isWanted = false
    }
  }, [orgId, since, teraz])
  return calls?.orgId === orgId ? calls : null
}

/** One month of the office, counted anew only when something that it is made of has changed. */
export function useOfficeMonth({ orgId, email, office, people, karty, cele, teraz, przesuniecie }: Options) {
  const members = useOfficePeople(people, orgId)
  const calls = useCalls(orgId, callsNeededFrom(teraz, -1), teraz)

  const month = zakresMiesiaca(teraz, przesuniecie)
  const celeWgMiesiaca = useMemo(() => grupujCeleWgMiesiaca(cele), [cele])
  const hasGoals = cele !== null
  const goals = celeWgMiesiaca[kluczMiesiaca(month.od)]
  const stawka = stawkaBiura(office, month.od)
  const ochrona = czyOchronaDanych(office)

  const wynik = useMemo(
    () =>
      karty && calls && hasGoals
        ? obliczWynikiZespolu({
            karty,
            ludzie: members.map(({ osoba }) => osoba),
            orgId,
            zdarzenia: calls.zdarzenia,
            cele: goals?.agenci,
            stawka,
            teraz,
            przesuniecie,
            ochrona,
            viewer: { email },
          })
        : null,
    [karty, members, orgId, calls, hasGoals, goals, stawka, teraz, przesuniecie, ochrona, email],
  )

  const sprzedaz = useMemo((): SprzedazProduktow | null => {
    if (!karty) return null
    const index = indeksLudzi(members.map(({ osoba }) => osoba))
    const { od, do: end } = resultPeriods(teraz, przesuniecie).doTeraz
    try {
      return obliczSprzedazPoProduktach({
        karty,
        odMs: od,
        doMs: end,
        kluczSprzedawcy(sale, lead) {
          const seller = sellerOf(sale, lead, index, orgId)
          return seller && seller.id
        },
        ludzie: members.map(({ osoba, profil }) => ({ klucz: osoba.id, profil })),
      })
    } catch (error) {
      console.error('[Panel zespołu] sprzedaż po produktach:', error)
      return null
    }
  }, [karty, members, orgId, teraz, przesuniecie])

  return {
    wynik,
    sprzedaz,
    celeWgMiesiaca,
    celBiura: goals?.biuro ?? null,
    stawka,
    stawkaPoprzednia: stawkaBiura(office, zakresMiesiaca(teraz, przesuniecie - 1).od),
    bladTrackera: calls?.blad ?? false,
  }
}
