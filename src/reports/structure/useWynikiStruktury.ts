/*
 * Gives a director's screen the results of the offices in his structure and keeps them current. A
 * listener on the structure yields the office ids; these start the loads and a goals listener for
 * each office. Loaded data and live goals are merged into `dane`, and the figures, ranking, sums
 * and signals follow from both. A new `round` repeats the loads: on a new day through the memory,
 * on a refresh past it. Counted results are kept by data object, so changed data must come as a
 * new object.
 */
import { useEffect, useMemo, useState } from 'react'
import { goalsCollection, organizationPath, structuresCollection } from '@/core/database/paths'
import { czyOchronaDanych } from '@/core/leads/maskLead'
import { formerRates, stawkaBiura } from '@/core/people/structurePolicy'
import type { CelSprzedazy } from '@/core/records/goal'
import type { Struktura } from '@/core/records/organization'
import type { Stored } from '@/core/database/documents'
import { kluczMiesiaca, zakresMiesiaca } from '@/core/time/periods'
import { localDateKey } from '@/core/time/today'
import { errorCode, errorMessage } from '@/core/texts/userError'
import { type Database, listenDocument, listenList, updateDocument, where } from '@/platform/database'
import { useNow } from '@/ui/useNow'
import { saveGoals } from '../goals/goals'
import { grupujCeleWgMiesiaca, type MonthGoals } from '../goals/goalsByMonth'
import { withFormerSales } from '../statistics'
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
  /** `biuro` of null removes the office's goal; without it that stays. */
  zapiszCele: (
    orgId: string,
    miesiac: string,
    agenci: Readonly<Record<string, number>>,
    biuro?: number | null,
  ) => Promise<void>
  zapiszStawke: (orgId: string, stawka: number) => Promise<void>
}

type Offices = Record<string, DaneBiura | undefined>

/**
 * The director's own office may be listed in `biura` as well; the Set keeps it once. The filter
 * removes the empty text that stands for no such office.
 */
function officesOf(structure: Struktura | null): string[] {
  return [...new Set([...(structure?.biura ?? []), structure?.biuroDyrektora ?? ''])].filter(Boolean)
}

/**
 * Failed reads come back as codes, but anything else that throws during a load would reject. It is
 * caught here because one rejection would fail the Promise.all over the offices and leave the
 * screen without any of them.
 */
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
    // As it changes: an office that has left it is closed to him at once.
    return listenDocument<Struktura>(
      db,
      [structuresCollection, strukturaId],
      ({ record }) => {
        setStruktura(record)
        setBlad(record ? '' : 'brak')
      },
      (error) => {
        console.warn('[Struktura] dokument struktury:', errorMessage(error))
        // The record received last stays in place. The code is never empty, so it also ends the
        // loading state of the hook.
        setBlad(errorCode(error) || 'blad')
      },
    )
  }, [db, strukturaId])
  return { struktura, setStruktura, bladStruktury }
}

/**
 * Undoes the join of `members`. Effects compare their dependencies by identity, so the ids travel
 * as one text: a new but equal list of offices restarts neither loads nor listeners. Splitting an
 * empty text gives one empty id, which the filter removes.
 */
const idsOf = (members: string) => members.split('\n').filter(Boolean)

type Goals = Readonly<Record<string, CelSprzedazy[] | undefined>>

/** As they change: from an older copy a director would save hints over the goals that a manager has set since. */
function useOfficeGoals(db: Database, members: string): Goals {
  const [goals, setGoals] = useState<Goals>({})
  useEffect(() => {
    // One listener for each office. An incomplete list is passed over, so the goals known so far
    // stay in force until a full one arrives.
    const stops = idsOf(members).map((orgId) =>
      listenList<CelSprzedazy>(
        db,
        [goalsCollection],
        [where('orgId', '==', orgId)],
        ({ records, isComplete }) => isComplete && setGoals((others) => ({ ...others, [orgId]: records })),
      ),
    )
    return () => stops.forEach((stop) => stop())
  }, [db, members])
  return goals
}

/** The results of every office of a director's structure, and the few things he may set. */
export function useWynikiStruktury({ db, strukturaId, przesuniecie = 0, uid = '', email }: Options): WynikiStruktury {
  const { struktura, setStruktura, bladStruktury } = useStructure(db, strukturaId)
  const [loaded, setLoaded] = useState<Offices>({})
  const [laduje, setLaduje] = useState(true)
  // The time and the flag sit in one state so that they change together; as each round is a new
  // object, setting one restarts the load below.
  const [round, setRound] = useState(() => ({ teraz: Date.now(), wymus: false }))
  // Fixed for the whole round, so that the loads and the figures share one moment, while `now`
  // moves on and serves to notice a new day.
  const { teraz } = round
  const now = useNow().getTime()
  // A panel left open overnight would call last month the current one.
  if (now > teraz && localDateKey(now) !== localDateKey(teraz)) setRound({ teraz: now, wymus: false })

  const listaBiur = useMemo(() => officesOf(struktura), [struktura])
  // Sorted, so the same offices in another order give the same text and are not loaded again. The
  // copy is needed because sort would reorder the memoized list itself.
  const members = [...listaBiur].sort().join('\n')
  useEffect(() => {
    // Switched off by the cleanup: late answers of an older round or of another set of offices
    // must not overwrite newer ones.
    let isWanted = true
    const ids = idsOf(members)
    void Promise.all(ids.map((orgId) => loadOffice(db, orgId, round.teraz, round.wymus))).then((offices) => {
      // Until the structure arrives there are no ids and the promise is fulfilled at once. Leaving
      // here keeps `laduje` true until offices have really been read.
      if (!isWanted || ids.length === 0) return
      // Replaces the whole record, so an office that has left the structure drops out. Promise.all
      // keeps the order of the ids, which is why the place is enough to match them.
      setLoaded(Object.fromEntries(ids.map((orgId, place) => [orgId, offices[place]])))
      setLaduje(false)
    })
    return () => {
      isWanted = false
    }
  }, [db, members, round])

  const goals = useOfficeGoals(db, members)
  const dane = useMemo(
    () => Object.fromEntries(Object.entries(loaded).map(([id, office]) => [id, withGoals(office, goals[id])])),
    [loaded, goals],
  )

  const miesiacWybrany = kluczMiesiaca(zakresMiesiaca(teraz, przesuniecie).od)
  const figures = useMemo(() => {
    const wyniki: Record<string, WynikBiura | null> = {}
    for (const orgId of listaBiur) {
      // Counted from `loaded` and not from `dane`: those objects survive a change of goals, while
      // `dane` gets new ones. So new goals of one office do not cause a recount of the others;
      // they reach resultsOf as `cele`.
      const office = loaded[orgId]
      const cele = grupujCeleWgMiesiaca(dane[orgId]?.cele)[miesiacWybrany]
      wyniki[orgId] = office ? resultsOf(office, orgId, { teraz, przesuniecie, cele, email }) : null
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
    // A closed office keeps its results, but has nobody who could see to anything.
    const atWork = biuraWejscie.filter(({ orgId }) => dane[orgId]?.org?.status !== 'closed')
    return {
      wyniki,
      biuraWejscie,
      ranking,
      sumy: zsumujStrukture(ranking),
      sygnaly: wykryjSygnalyBiur({ biura: atWork, teraz }),
      bledneBiura: listaBiur.filter((orgId) => dane[orgId]?.blad),
    }
  }, [listaBiur, loaded, dane, teraz, przesuniecie, miesiacWybrany, email])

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
    // The old results stay on the screen while the new ones load, as `loaded` is not emptied.
    odswiezWszystko() {
      setLaduje(true)
      setRound({ teraz: Date.now(), wymus: true })
    },
    // Changes nothing locally: the saved goals come back through the goals listener of that
    // office.
    zapiszCele: (orgId, miesiac, agenci, biuro) => saveGoals(db, { orgId, miesiac, agenci, biuro }, uid),
    async zapiszStawke(orgId, stawka) {
      // Comes first: if the write fails, the promise rejects and neither the memory nor the screen
      // shows a rate that was not saved.
      await updateDocument(db, organizationPath(orgId), { stawkaProwizjiBiura: stawka })
      // formerRates gets the organization as it was before the change, and the new rate is spread
      // last so that nothing overwrites it.
      const revised = (office: DaneBiura): DaneBiura => ({
        ...office,
        org: office.org && { ...office.org, ...formerRates(office.org), stawkaProwizjiBiura: stawka },
      })
      // The memory needs the same change as the state, or a screen opened within the next minutes
      // would show the old rate.
      reviseOfficeData(orgId, revised)
      // The new object makes resultsOf count this office anew. One that is not loaded stays
      // undefined.
      setLoaded((offices) => ({ ...offices, [orgId]: offices[orgId] && revised(offices[orgId]) }))
    },
  }
}

/**
 * A complete live list makes up for goals that failed at the load, hence the cleared flag. An
 * empty list counts too, so goals that were deleted since also vanish here.
 */
function withGoals(office: DaneBiura | undefined, cele: Goals[string]): DaneBiura | undefined {
  return office && cele ? { ...office, cele, bladCelow: false } : office
}

function nameOf(office: DaneBiura | undefined, orgId: string): string {
  return office?.org?.companyName || office?.org?.name || orgId
}

/**
 * All that a count depends on besides the data. It serves as the key of the kept results, so an
 * input that countOffice reads but this type lacks would bring back outdated figures.
 */
interface Month {
  teraz: number
  przesuniecie: number
  cele: MonthGoals | undefined
  email?: string
}

/**
 * Lives outside the hook, so results outlast a closed screen as long as the data object does. The
 * weak keys let them go together with the data.
 */
const known = new WeakMap<DaneBiura, Map<string, WynikBiura | null>>()

/** Walks every history of the office, so once for each month, its goals, and change of the data. */
function resultsOf(office: DaneBiura, orgId: string, month: Month): WynikBiura | null {
  const months = known.get(office) ?? new Map<string, WynikBiura | null>()
  known.set(office, months)
  // `teraz` is part of the key, so a new round counts again even when the memory returns the same
  // data object.
  const key = JSON.stringify(month)
  // Asks `has` instead of testing the value, because null is a result too, that of an office whose
  // read failed.
  const result = months.has(key) ? months.get(key)! : countOffice(office, orgId, month)
  months.set(key, result)
  return result
}

function countOffice(office: DaneBiura, orgId: string, { cele, email, ...month }: Month): WynikBiura | null {
  if (office.blad) return null
  // The rate is asked for the start of the shown month and not for today, so it may differ from
  // one month to another.
  const wynik = obliczWynikiZespolu({
    ...month,
    karty: withFormerSales(office.karty, office.sprzedazGieldy),
    ludzie: office.ludzie,
    orgId,
    zdarzenia: office.zdarzenia,
    cele: cele?.agenci,
    stawka: stawkaBiura(office.org, zakresMiesiaca(month.teraz, month.przesuniecie).od),
    ochrona: czyOchronaDanych(office.org),
    viewer: { email },
  })
  return { wynik, celBiura: cele?.biuro ?? null }
}
