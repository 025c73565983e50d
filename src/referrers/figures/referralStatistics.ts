// What referrers bring in: the figures of a period, the ranking and the offices of a structure.
import { zaokraglij2 } from '@/core/amounts/formatAmounts'
import { readMoney } from '@/core/amounts/readAmounts'
import type { Polecenie, ProfilPolecajacego } from '@/core/records/referrer'
import type { Stored } from '@/core/database/documents'
import { naliczeniaPolecenia, pelneImie } from '@/core/referrers/referrers'
import { zakresMiesiaca } from '@/core/time/periods'
import { odczytajCzasMs } from '@/core/time/readTimes'

export type Okres = 'biezacy' | 'poprzedni' | 'wszystko'

/** In milliseconds; null is open. */
export interface Zakres {
  odMs?: number | null
  doMs?: number | null
}

export type Polecajacy = Stored<ProfilPolecajacego>
export type ZapisanePolecenie = Stored<Polecenie>

export interface Zbior {
  polecajacy: readonly Polecajacy[]
  polecenia: readonly ZapisanePolecenie[]
}

export function zakresOkresu(period: Okres, now: number): Required<Zakres> {
  if (period === 'wszystko') return { odMs: null, doMs: null }
  const month = zakresMiesiaca(now, period === 'biezacy' ? 0 : -1)
  return { odMs: month.od, doMs: month.do }
}

/** An unknown time lies in no period, not even an open one. */
export function wOkresie(time: number | null, { odMs, doMs }: Zakres): boolean {
  return time !== null && time >= (odMs ?? -Infinity) && time <= (doMs ?? Infinity)
}

export function czySprzedane({ znany, etapDlaPolecajacego }: Polecenie): boolean {
  return !znany && etapDlaPolecajacego === 'sprzedane'
}

function czasSprzedazyPolecenia({ sprzedanoKiedy, naliczenie, utworzono }: Polecenie): number | null {
  return odczytajCzasMs(sprzedanoKiedy) ?? odczytajCzasMs(naliczenie?.kiedy) ?? odczytajCzasMs(utworzono)
}

function skladkaPolecenia({ skladka }: Polecenie): number {
  return Math.max(0, readMoney(skladka) ?? 0)
}

/** Each in its own month. An older referral tells only its first and the sum of all. */
function salesOfReferral(referral: Polecenie): { time: number | null; premium: number }[] {
  if (!czySprzedane(referral)) return []
  return (
    referral.sprzedaze?.map(({ kiedy, skladka }) => ({ time: odczytajCzasMs(kiedy), premium: skladka })) ?? [
      { time: czasSprzedazyPolecenia(referral), premium: skladkaPolecenia(referral) },
    ]
  )
}

function grouped<Item>(items: readonly Item[], keyOf: (item: Item) => string): Map<string, Item[]> {
  const groups = new Map<string, Item[]>()
  for (const item of items) {
    const group = groups.get(keyOf(item))
    if (group) group.push(item)
    else groups.set(keyOf(item), [item])
  }
  return groups
}

const sumOf = (amounts: readonly number[]) => zaokraglij2(amounts.reduce((sum, amount) => sum + amount, 0))

export function statystykiPolecen({ polecajacy = [], polecenia = [], ...period }: Partial<Zbior> & Zakres) {
  const created = ({ utworzono }: Polecenie) => wOkresie(odczytajCzasMs(utworzono), period)
  const isOlder = ({ utworzono }: Polecenie) => (odczytajCzasMs(utworzono) ?? 0) < (period.odMs ?? 0)
  const fresh = polecenia.filter(({ znany }) => !znany)
  const inPeriod = fresh.filter(created)
  const sold = inPeriod.filter(czySprzedane).length
  const soldInPeriod = fresh.flatMap((referral) =>
    salesOfReferral(referral)
      .filter(({ time }) => wOkresie(time, period))
      .map(({ premium }) => ({ referral, premium })),
  )
  const accruals = fresh.flatMap(naliczeniaPolecenia)
  const amountsIn = (status: string, onlyInPeriod = false) =>
    sumOf(
      accruals
        .filter((accrual) => accrual.status === status)
        .filter(({ kiedy }) => !onlyInPeriod || wOkresie(odczytajCzasMs(kiedy), period))
        .map(({ kwota }) => Number(kwota) || 0),
    )

  return {
    polecajacyAktywni: polecajacy.filter(({ status }) => status === 'aktywny' || status === 'zaproszony').length,
    polecajacyRazem: polecajacy.length,
    polecenia: inPeriod.length,
    poleceniaRazem: fresh.length,
    znane: polecenia.filter((referral) => referral.znany && created(referral)).length,
    sprzedane: sold,
    sprzedazeWOkresie: soldInPeriod.length,
    /** Of those, the ones that were recommended before. A sale may also be older than its referral. */
    sprzedazeZWczesniejszych: soldInPeriod.filter(({ referral }) => isOlder(referral)).length,
    konwersja: inPeriod.length > 0 ? Math.round((sold * 100) / inPeriod.length) : null,
    skladka: sumOf(soldInPeriod.map(({ premium }) => premium)),
    doWyplaty: amountsIn('do_wyplaty'),
    doZatwierdzenia: accruals.filter(({ status }) => status === 'do_zatwierdzenia').length,
    wyplacone: amountsIn('wyplacone'),
    wyplaconeWOkresie: amountsIn('wyplacone', true),
  }
}

export type Statystyki = ReturnType<typeof statystykiPolecen>

type Ranked = Pick<Statystyki, 'sprzedane' | 'skladka' | 'polecenia'> & { nazwa: string }

const bestFirst = (a: Ranked, b: Ranked) =>
  b.sprzedane - a.sprzedane ||
  b.skladka - a.skladka ||
  b.polecenia - a.polecenia ||
  a.nazwa.localeCompare(b.nazwa, 'pl')

export interface WierszRankingu extends Statystyki {
  id: string
  nazwa: string
  biuro: string
  polecajacy: Polecajacy
  miejsce: number
}

export function rankingPolecajacych({
  polecajacy,
  polecenia,
  orgNazwa,
  ...period
}: Zbior & Zakres & { orgNazwa?: (orgId: string) => string }): WierszRankingu[] {
  const byReferrer = grouped(polecenia, ({ polecajacyId }) => polecajacyId)
  return polecajacy
    .map((referrer) => ({
      ...statystykiPolecen({ polecajacy: [referrer], polecenia: byReferrer.get(referrer.id), ...period }),
      id: referrer.id,
      nazwa: pelneImie(referrer),
      biuro: orgNazwa?.(referrer.orgId) || referrer.orgId || '',
      polecajacy: referrer,
    }))
    .toSorted(bestFirst)
    .map((row, index) => ({ ...row, miejsce: index + 1 }))
}

export interface DaneBiura extends Zbior {
  orgId: string
  nazwa: string
  /** Its data could not be read. */
  blad: boolean
}

export type WierszBiura = Statystyki & Pick<DaneBiura, 'orgId' | 'nazwa' | 'blad'>

export function statystykiBiur({ biura, ...period }: { biura: readonly DaneBiura[] } & Zakres) {
  const read = biura.filter(({ blad }) => !blad)
  const wiersze: WierszBiura[] = biura
    .map(({ orgId, nazwa, blad, ...data }) => ({
      ...statystykiPolecen(blad ? period : { ...data, ...period }),
      orgId,
      nazwa,
      blad,
    }))
    .toSorted(bestFirst)
  return {
    wiersze,
    razem: statystykiPolecen({
      polecajacy: read.flatMap(({ polecajacy }) => polecajacy),
      polecenia: read.flatMap(({ polecenia }) => polecenia),
      ...period,
    }),
  }
}

/** Those with the most referrers first. */
export function agenciPolecajacych(polecajacy: readonly Polecajacy[]) {
  const byAgent = grouped(
    polecajacy.filter(({ agentUid }) => agentUid),
    ({ agentUid }) => agentUid,
  )
  return [...byAgent]
    .map(([uid, own]) => ({ uid, email: own[0].agentEmail || '', liczba: own.length }))
    .toSorted((a, b) => b.liczba - a.liczba || a.email.localeCompare(b.email))
}

export function filtrujPoAgencie({ polecajacy, polecenia }: Zbior, agentUid: string): Zbior {
  if (!agentUid) return { polecajacy, polecenia }
  const isHis = (record: { agentUid: string }) => record.agentUid === agentUid
  return { polecajacy: polecajacy.filter(isHis), polecenia: polecenia.filter(isHis) }
}
