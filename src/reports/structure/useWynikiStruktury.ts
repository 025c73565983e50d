import { useEffect, useMemo, useState } from 'react'
import { structuresCollection, organizationPath } from '@/core/paths'
import { czyOchronaDanych } from '@/core/leads/maskLead'
import { stawkaBiura } from '@/core/people/structurePolicy'
import type { Struktura } from '@/core/records/organization'
import type { Stored } from '@/core/database/documents'
import { kluczMiesiaca, zakresMiesiaca } from '@/core/time/periods'
import { errorCode, errorMessage } from '@/core/userError'
import { type Database, readDocument, updateDocument } from '@/platform/database'
import { saveGoals } from '../goals/goals'
import { grupujCeleWgMiesiaca } from '../goals/goalsByMonth'
import { obliczWynikiZespolu, type WynikiZespolu } from '../team/teamResults'
import { type DaneBiura, reviseOfficeData } from './officeCache'
import { emptyOffice, wczytajDaneBiura } from './structureData'
import {
  type SumyStruktury,
  type SygnalBiura,
  type WejscieBiura,
  type WierszRankinguBiura,
  wykryjSygnalyBiur,
  zbudujRankingBiur,
  zsumujStrukture,
} from './structureRanking'

interface Options {
  db: Database
  strukturaId: string | null | undefined
  /** 0 is the current month, -1 the one before. */
  przesuniecie?: number
  /** Whoever sets goals here. */
  uid?: string
  /** Whoever looks: he may read the notes of his own clients. */
  email?: string
}

export interface WynikBiura {
  wynik: WynikiZespolu
  celBiura: number | null
}

export interface WynikiStruktury {
  struktura: Stored<Struktura> | null
  setStruktura: (structure: Stored<Struktura> | null) => void
  /** "brak" when there is no such structure, else the code of the read that failed. */
  bladStruktury: string
  listaBiur: string[]
  dane: Readonly<Record<string, DaneBiura | undefined>>
  laduje: boolean
  teraz: number
  miesiacWybrany: string
  /** Null for an office that could not be read. */
  wyniki: Readonly<Record<string, WynikBiura | null | undefined>>
  nazwaBiura: (orgId: string) => string
  biuraWejscie: WejscieBiura[]
  ranking: WierszRankinguBiura[]
  sumy: SumyStruktury
  sygnaly: SygnalBiura[]
  bledneBiura: string[]
  pierwszeWczytanie: boolean
  odswiezWszystko: () => void
  /** An amount of null removes the goal; without `biuro` the office's goal stays. */
  zapiszCele: (
    orgId: string,
    miesiac: string,
    agenci: Readonly<Record<string, number | null>>,
    biuro?: number | null,
  ) => Promise<void>
  zapiszStawke: (orgId: string, stawka: number) => Promise<void>
}

type Offices = Record<string, DaneBiura | undefined>

function officesOf(structure: Struktura | null): string[] {
  return [...new Set([...(structure?.biura ?? []), structure?.biuroDyrektora ?? ''])].filter(Boolean)
}

async function loadOffice(db: Database, orgId: string, teraz: number, wymus: boolean): Promise<DaneBiura> {
  try {
    return await wczytajDaneBiura({ db, orgId, teraz, wymus })
  } catch (error) {
    console.warn('[Struktura] biuro', orgId, errorMessage(error))
    return { ...emptyOffice, blad: errorCode(error) || 'blad' }
  }
}

function useStructure(db: Database, strukturaId: string | null | undefined) {
  const [struktura, setStruktura] = useState<Stored<Struktura> | null>(null)
  const [bladStruktury, setBlad] = useState('')

  useEffect(() => {
    if (!strukturaId) return
    let isWanted = true
    readDocument<Struktura>(db, [structuresCollection, strukturaId]).then(
      (structure) => {
        if (!isWanted) return
        setStruktura(structure)
        setBlad(structure ? '' : 'brak')
      },
      (error: unknown) => {
        console.warn('[Struktura] dokument struktury:', errorMessage(error))
        if (isWanted) setBlad(errorCode(error) || 'blad')
      },
    )
    return () => {
      isWanted = false
    }
  }, [db, strukturaId])
  return { struktura, setStruktura, bladStruktury }
}

/** The results of every office of a director's structure, and the few things he may set. */
export function useWynikiStruktury({ db, strukturaId, przesuniecie = 0, uid = '', email }: Options): WynikiStruktury {
  const { struktura, setStruktura, bladStruktury } = useStructure(db, strukturaId)
  const [dane, setDane] = useState<Offices>({})
  const [laduje, setLaduje] = useState(true)
  const [round, setRound] = useState(() => ({ teraz: Date.now(), wymus: false }))
  const { teraz } = round

  const listaBiur = useMemo(() => officesOf(struktura), [struktura])
  const members = [...listaBiur].sort().join('\n')
  useEffect(() => {
    let isWanted = true
    const ids = members.split('\n').filter(Boolean)
    void Promise.all(ids.map((orgId) => loadOffice(db, orgId, round.teraz, round.wymus))).then((loaded) => {
      if (!isWanted || ids.length === 0) return
      setDane(Object.fromEntries(ids.map((orgId, place) => [orgId, loaded[place]])))
      setLaduje(false)
    })
    return () => {
      isWanted = false
    }
  }, [db, members, round])

  const miesiacWybrany = kluczMiesiaca(zakresMiesiaca(teraz, przesuniecie).od)
  const figures = useMemo(() => {
    const wyniki: Record<string, WynikBiura | null> = {}
    for (const orgId of listaBiur) {
      const office = dane[orgId]
      wyniki[orgId] = office ? resultsOf(office, orgId, { teraz, przesuniecie, miesiac: miesiacWybrany, email }) : null
    }
    const biuraWejscie = listaBiur.map((orgId) => ({
      orgId,
      nazwa: nameOf(dane[orgId], orgId),
      wynik: wyniki[orgId]?.wynik ?? null,
      celBiura: wyniki[orgId]?.celBiura ?? null,
      blad: !!dane[orgId]?.blad,
      bladCelow: dane[orgId]?.bladCelow,
    }))
    const ranking = zbudujRankingBiur(biuraWejscie)
    return {
      wyniki,
      biuraWejscie,
      ranking,
      sumy: zsumujStrukture(ranking),
      sygnaly: wykryjSygnalyBiur({ biura: biuraWejscie, teraz }),
      bledneBiura: listaBiur.filter((orgId) => dane[orgId]?.blad),
    }
  }, [listaBiur, dane, teraz, przesuniecie, miesiacWybrany, email])

  function revise(orgId: string, change: (office: DaneBiura) => DaneBiura): void {
    const office = dane[orgId]
    if (!office) return
    const revised = change(office)
    reviseOfficeData(orgId, revised)
    setDane((offices) => ({ ...offices, [orgId]: revised }))
  }

  // A structure without offices has nothing to load.
  const hasNothingToLoad = struktura !== null && listaBiur.length === 0
  return {
    struktura,
    setStruktura,
    bladStruktury,
    listaBiur,
    dane,
    laduje: laduje && !hasNothingToLoad && !bladStruktury,
    teraz,
    miesiacWybrany,
    nazwaBiura: (orgId) => nameOf(dane[orgId], orgId),
    ...figures,
    pierwszeWczytanie: laduje && listaBiur.length > 0 && Object.keys(dane).length === 0,
    odswiezWszystko() {
      setLaduje(true)
      setRound({ teraz: Date.now(), wymus: true })
    },
    async zapiszCele(orgId, miesiac, agenci, biuro) {
      const cele = await saveGoals(db, { orgId, miesiac, agenci, biuro }, uid, dane[orgId]?.cele)
      revise(orgId, (office) => ({ ...office, cele }))
    },
    async zapiszStawke(orgId, stawka) {
      await updateDocument(db, organizationPath(orgId), { stawkaProwizjiBiura: stawka })
      revise(orgId, (office) => ({ ...office, org: office.org && { ...office.org, stawkaProwizjiBiura: stawka } }))
    },
  }
}

function nameOf(office: DaneBiura | undefined, orgId: string): string {
  return office?.org?.companyName || office?.org?.name || orgId
}

interface Month {
  teraz: number
  przesuniecie: number
  miesiac: string
  email?: string
}

const known = new WeakMap<DaneBiura, Map<string, WynikBiura | null>>()

/** Walks every history of the office, so once for each month and change of its data. */
function resultsOf(office: DaneBiura, orgId: string, month: Month): WynikBiura | null {
  const months = known.get(office) ?? new Map<string, WynikBiura | null>()
  known.set(office, months)
  const key = JSON.stringify(month)
  const result = months.has(key) ? months.get(key)! : countOffice(office, orgId, month)
  months.set(key, result)
  return result
}

function countOffice(office: DaneBiura, orgId: string, { miesiac, email, ...month }: Month): WynikBiura | null {
  if (office.blad) return null
  const goals = grupujCeleWgMiesiaca(office.cele)[miesiac]
  const wynik = obliczWynikiZespolu({
    ...month,
    karty: office.karty,
    ludzie: office.ludzie,
    orgId,
    zdarzenia: office.zdarzenia,
    cele: goals?.agenci,
    stawka: stawkaBiura(office.org),
    ochrona: czyOchronaDanych(office.org),
    viewer: { email },
  })
  return { wynik, celBiura: goals?.biuro ?? null }
}
