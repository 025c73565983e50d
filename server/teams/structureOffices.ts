// Sign-in, masking and the referrers read an office's own record, so whatever its structure imposes is written there.
import type { Stored, Transaction } from '@/core/database/documents'
import { organizationPath } from '@/core/database/paths'
import { normalizeStructurePolicy } from '@/core/people/structurePolicy'
import type { Organization, Struktura } from '@/core/records/organization'

/** What an office's record gets from its structure. A switch that is no longer imposed stays as it is. */
export function imposedOn({ id: strukturaId, nazwa, polityka }: Stored<Struktura>): Partial<Organization> {
  const policy = normalizeStructurePolicy(polityka)
  const { wymagaj2FA, ochronaNazwisk, polecajacy } = policy
  return {
    strukturaId,
    strukturaNazwa: nazwa,
    politykaStruktury: { ...policy, nazwa, strukturaId },
    ...(wymagaj2FA && { require2FA: true }),
    ...(ochronaNazwisk !== null && { ochronaDanychAgentow: ochronaNazwisk }),
    ...(polecajacy && {
      polecajacyWylaczone: polecajacy === 'wylaczone',
      polecajacyTylkoMenadzer: polecajacy === 'menadzer',
    }),
  }
}

export const freeOffice = {
  strukturaId: null,
  strukturaNazwa: null,
  politykaStruktury: null,
} satisfies Partial<Organization>

/** Those of the offices that still exist. */
export async function officesToChange(tx: Transaction, orgIds: readonly string[]): Promise<Stored<Organization>[]> {
  const offices = await Promise.all(orgIds.map((orgId) => tx.find<Organization>(organizationPath(orgId))))
  return offices.filter((office) => office !== null)
}
