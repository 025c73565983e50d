// A month's premium goals of agents and offices. Nothing else writes them.
import { toLowerTrimmed } from '@/core/contact/emails'
import { goalsCollection, idCeluAgenta, idCeluBiura } from '@/core/database/paths'
import { officeIdOf } from '@/core/people/roles'
import type { CelSprzedazy } from '@/core/records/goal'
import { nowIso } from '@/core/time/today'
import { type Database, readList, runBatch, where } from '@/platform/database'

export interface GoalChange {
  orgId: string
  miesiac: string
  /** By the agent's uid. 0 says that he has none, and that nobody need be offered one. */
  agenci?: Readonly<Record<string, number>>
  /** Null removes it; left out, it stays. */
  biuro?: number | null
}

interface GoalWrite {
  id: string
  /** Null where the goal is removed. */
  cel: CelSprzedazy | null
}

function goalWrites({ orgId, miesiac, agenci = {}, biuro }: GoalChange, ustawil: string, now: Date): GoalWrite[] {
  const zaktualizowano = nowIso(now)
  const goal = (typ: CelSprzedazy['typ'], agentUid: string | null, skladka: number | null) =>
    skladka === null ? null : { orgId, typ, agentUid, miesiac, skladka, ustawil, zaktualizowano }

  const writes = Object.entries(agenci).map(([uid, skladka]) => ({
    id: idCeluAgenta(uid, miesiac),
    cel: goal('agent', uid, skladka),
  }))
  if (biuro !== undefined) writes.push({ id: idCeluBiura(orgId, miesiac), cel: goal('biuro', null, biuro) })
  return writes
}

/** All or none. */
export function saveGoals(db: Database, change: GoalChange, ustawil: string, now = new Date()): Promise<void> {
  return runBatch(db, (batch) => {
    for (const { id, cel } of goalWrites(change, ustawil, now)) {
      if (cel) batch.set([goalsCollection, id], cel)
      else batch.delete([goalsCollection, id])
    }
  })
}

export function goalId({ typ, orgId, agentUid, miesiac }: CelSprzedazy): string {
  return typ === 'biuro' ? idCeluBiura(orgId, miesiac) : idCeluAgenta(agentUid ?? '', miesiac)
}

/** Of all months. */
export function readOfficeGoals(db: Database, orgId: string): Promise<CelSprzedazy[]> {
  return readList<CelSprzedazy>(db, [goalsCollection], [where('orgId', '==', orgId)])
}

export interface CelRaportu<P> {
  /** The filter names one agent. */
  wybrano: boolean
  agent: P | null
  /** It is the office's goal. */
  zespol: boolean
  agentUid: string | null
  docId: string | null
}

interface GoalChoice<P> {
  trybZespolu: boolean
  prawdziweBiuro: boolean
  /** "all" or an e-mail. */
  wybranyEmail: string | null | undefined
  ludzie?: readonly P[]
  uid: string | null | undefined
  orgId: string | null | undefined
  miesiac: string
}

/** Whose goal the reports show. */
export function wybierzCelRaportu<P extends { id: string; email: string }>({
  trybZespolu,
  prawdziweBiuro,
  wybranyEmail,
  ludzie = [],
  uid,
  orgId,
  miesiac,
}: GoalChoice<P>): CelRaportu<P> {
  const wybrano = trybZespolu && !!wybranyEmail && wybranyEmail !== 'all'
  const email = toLowerTrimmed(wybranyEmail)
  const agent = (wybrano && ludzie.find((person) => toLowerTrimmed(person.email) === email)) || null
  const zespol = trybZespolu && prawdziweBiuro && !wybrano
  const agentUid = zespol ? null : wybrano ? (agent?.id ?? null) : uid || null
  return { wybrano, agent, zespol, agentUid, docId: uid ? docIdOf(zespol, agentUid, orgId, miesiac) : null }
}

function docIdOf(isOffices: boolean, agentUid: string | null, orgId: string | null | undefined, month: string) {
  if (isOffices) return idCeluBiura(officeIdOf({ orgId }), month)
  return agentUid && idCeluAgenta(agentUid, month)
}
