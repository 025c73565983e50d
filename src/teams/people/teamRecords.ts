// What a manager writes about the people of his office, and they about their weeks.
import type { Stored } from '@/core/database/documents'
import {
  agentLicencesCollection,
  managerNotesCollection,
  oneToOneTalksCollection,
  praiseCollection,
  weeklySummariesCollection,
  weeklySummaryId,
} from '@/core/paths'
import type {
  NotatkaMenadzera,
  Pochwala,
  PodsumowanieTygodnia,
  PunktRozmowy,
  Rozmowa1na1,
  UprawnieniaAgenta,
} from '@/core/records/team'
import { section } from '@/core/text'
import { oczyscTekst } from '@/core/textTools'
import { nowIso } from '@/core/time/today'
import { addDocument, arrayUnion, type Database, runBatch, setDocument, updateDocument } from '@/platform/database'

/** The office, and the person that the record is about. */
export interface AboutAgent {
  orgId: string
  agentUid: string
}

/** How much the records hold. */
export const limits = { punkty: 40, punkt: 300, notatkaRozmowy: 5000, notatka: 10_000, pochwala: 500, odpowiedz: 2000 }

export type TalkContent = Required<Pick<Rozmowa1na1, 'termin' | 'status' | 'agenda' | 'ustalenia' | 'notatka'>>

/** Without an id the talk is a new one. */
export async function zapiszRozmowe(
  db: Database,
  { id, orgId, agentUid, ...content }: TalkContent & AboutAgent & { id?: string },
  me: string,
): Promise<void> {
  const now = nowIso()
  if (id) {
    return updateDocument(db, [oneToOneTalksCollection, id], { ...content, ustawil: me, zaktualizowano: now })
  }
  const talk: Rozmowa1na1 = { orgId, agentUid, ...content, utworzyl: me, utworzono: now, zaktualizowano: now }
  await addDocument(db, [oneToOneTalksCollection], talk)
}

export type LicenceContent = Omit<UprawnieniaAgenta, 'orgId' | 'agentUid' | 'ustawil' | 'zaktualizowano'>

/** Whatever `content` leaves out stays as it is stored. */
export function zapiszUprawnienia(
  db: Database,
  { orgId, agentUid }: AboutAgent,
  content: LicenceContent,
  me: string,
): Promise<void> {
  const licences: UprawnieniaAgenta = { ...content, orgId, agentUid, ustawil: me, zaktualizowano: nowIso() }
  return setDocument(db, [agentLicencesCollection, agentUid], licences, { merge: true })
}

export function zapiszNotatke(db: Database, { orgId, agentUid }: AboutAgent, tekst: string, me: string): Promise<void> {
  const note: NotatkaMenadzera = { orgId, agentUid, tekst, ustawil: me, zaktualizowano: nowIso() }
  return setDocument(db, [managerNotesCollection, agentUid], note)
}

export async function wyslijPochwale(
  db: Database,
  { orgId, agentUid }: AboutAgent,
  tekst: string,
  me: { uid: string; name: string },
): Promise<void> {
  const praise: Pochwala = {
    orgId,
    agentUid,
    tekst,
    od: me.uid,
    odImie: me.name.slice(0, 120),
    utworzono: nowIso(),
    przeczytana: false,
  }
  await addDocument(db, [praiseCollection], praise)
}

export function odpowiedz(db: Database, summaryId: string, tekst: string, me: string): Promise<void> {
  return updateDocument(db, [weeklySummariesCollection, summaryId], { odpowiedz: { tekst, kto: me, kiedy: nowIso() } })
}

const text = section('sek.PanelLudzie')

/** The lines of a summary that a talk's agenda lacks. */
export function pointsFromSummary(
  { tydzien, blokuje, potrzebuje }: Pick<PodsumowanieTygodnia, 'tydzien' | 'blokuje' | 'potrzebuje'>,
  agenda: readonly PunktRozmowy[],
): PunktRozmowy[] {
  const lines = [
    blokuje?.trim() && text('coBlokujeTydzien', { a: tydzien.slice(-2), b: oczyscTekst(blokuje) }),
    potrzebuje?.trim() && text('czegoPotrzebujePunkt', { a: oczyscTekst(potrzebuje) }),
  ]
  return lines
    .flatMap((line) => line?.slice(0, limits.punkt) || [])
    .filter((line) => !agenda.some(({ tekst }) => tekst === line))
    .slice(0, Math.max(0, limits.punkty - agenda.length))
    .map((tekst) => ({ tekst, zrobione: false }))
}

/** Marks the summary for the next talk, and puts its lines on that talk's agenda. */
export function doRozmowy(
  db: Database,
  summary: Stored<PodsumowanieTygodnia>,
  isWanted: boolean,
  planned: Stored<Rozmowa1na1> | undefined,
): Promise<void> {
  const points = isWanted && planned ? pointsFromSummary(summary, planned.agenda ?? []) : []
  return runBatch(db, (batch) => {
    batch.update([weeklySummariesCollection, summary.id], { doRozmowy: isWanted })
    if (planned && points.length > 0) {
      batch.update([oneToOneTalksCollection, planned.id], { agenda: arrayUnion(...points) })
    }
  })
}

export type WeekContent = Required<Pick<PodsumowanieTygodnia, 'nastroj' | 'blokuje' | 'potrzebuje'>>

/** The manager's answer on it stays. */
export function wyslijPodsumowanie(
  db: Database,
  { orgId, agentUid }: AboutAgent,
  tydzien: string,
  content: WeekContent,
): Promise<void> {
  const summary: PodsumowanieTygodnia = { orgId, agentUid, tydzien, ...content }
  return setDocument(db, [weeklySummariesCollection, weeklySummaryId(agentUid, tydzien)], summary, { merge: true })
}
