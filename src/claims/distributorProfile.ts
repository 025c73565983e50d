// In what capacity an agent sells insurance, and what that makes him when a client has a claim.
import { listaTowarzystwIdd, toSamoTowarzystwo } from '@/core/policies/insurers'
import { userPath } from '@/core/database/paths'
import type { TrybSzkody } from '@/core/records/claim'
import type { ProfilIdd } from '@/core/records/user'
import { type Database, updateDocument } from '@/platform/database'

type Profile = ProfilIdd | null | undefined

export const distributorStatuses = [
  { status: 'wylaczny', labelKey: 'szkody.profil.wylaczny' },
  { status: 'multiagencja', labelKey: 'szkody.profil.multiagencja' },
  { status: 'broker', labelKey: 'szkody.profil.broker' },
] as const

function isKnownStatus(status: ProfilIdd['status']): boolean {
  return distributorStatuses.some((known) => known.status === status)
}

/** A broker acts for the client, so only agents must name their insurers. */
export function profilIddKompletny(idd: Profile): boolean {
  return idd?.status === 'broker' || (isKnownStatus(idd?.status) && listaTowarzystwIdd(idd).length > 0)
}

/** Null while the profile is incomplete. */
export function trybSzkodyDlaTowarzystwa(idd: Profile, insurer: string | null | undefined): TrybSzkody | null {
  if (idd?.status === 'broker') return 'broker'
  if (!profilIddKompletny(idd)) return null
  const represents = listaTowarzystwIdd(idd).some((own) => toSamoTowarzystwo(own, insurer))
  return represents ? 'agent_reprezentowane' : 'agent_inne_tu'
}

/** Lays the agent's answer over his profile. */
export function scalProfilIdd(idd: Profile, answer: Pick<ProfilIdd, 'status' | 'towarzystwaLista'>): ProfilIdd {
  const towarzystwaLista = listaTowarzystwIdd({ towarzystwaLista: answer.towarzystwaLista })
  return {
    ...idd,
    status: (isKnownStatus(answer.status) ? answer.status : idd?.status) ?? '',
    towarzystwaLista,
    towarzystwa: towarzystwaLista.join(', ') || (idd?.towarzystwa ?? ''),
  }
}

export async function zapiszProfilIdd(db: Database, uid: string, idd: ProfilIdd): Promise<ProfilIdd> {
  await updateDocument(db, userPath(uid), { idd })
  return idd
}
