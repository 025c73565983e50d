import { z } from 'zod'
import type { Stored } from '@/core/database/documents'
import type { Replaced } from '@/core/merging/mergeForm'
import { organizationPath, structuresCollection } from '@/core/database/paths'
import { normalizeStructurePolicy } from '@/core/people/structurePolicy'
import type { PolitykaStruktury, Struktura } from '@/core/records/organization'
import { officesOf } from '../../../access/actor'
import type { Caller } from '../../../access/caller'
import { clientOffer } from '../../../access/records/officeFieldTypes'
import { writeAuditEntry } from '../../../addAuditEntry'
import { say } from '../../../say'
import { imposedOn, officesToChange } from '../../../teams/structureOffices'
import { structureRefusal } from '../../../teams/structureRefusal'
import { Refusal } from '../../frame/Refusal'
import { mergeTyped, openedWith } from '../../frame/sharedForm'
import type { Call } from '../../frame/serverFunction'

const someFields = z.record(z.string(), z.unknown())

export const policyAction = z.object({
  akcja: z.literal('ustawPolityke'),
  /** What was changed in the form. */
  polityka: someFields,
  ...openedWith(someFields),
})

/** Imposes the settings on all offices of the structure at once. What is not given stays as it is. */
export async function setPolicy(
  { caller, documents }: Call<'signed-in'>,
  { id }: Stored<Struktura>,
  { polityka: typed, przed, pokazane }: z.infer<typeof policyAction>,
): Promise<{ polityka: PolitykaStruktury; zastapi?: Replaced[] }> {
  if (caller.structure?.id !== id && !caller.isSuperAdmin) throw structureRefusal('brak_uprawnien')
  const { ofertaKlienta } = normalizeStructurePolicy(typed)
  if (ofertaKlienta && !clientOffer(ofertaKlienta, '', () => false)) {
    throw new Refusal(400, say('server.structures.wrongOffer'))
  }

  return documents.transaction(async (tx) => {
    const structure = await tx.read<Struktura>([structuresCollection, id])
    const stored = normalizeStructurePolicy(structure.polityka)
    // A first offer lies over none, not over an empty one.
    const now = { ...stored, ofertaKlienta: stored.ofertaKlienta ?? przed?.ofertaKlienta ?? null }
    const { merged, zastapi } = mergeTyped<object>(typed, { przed, pokazane }, now)
    if (zastapi) return { polityka: stored, zastapi }
    const polityka = normalizeStructurePolicy(merged)
    demandOwnSecondFactor(caller, structure, polityka)
    const offices = await officesToChange(tx, officesOf(structure))
    tx.update([structuresCollection, id], { polityka })
    for (const office of offices) {
      tx.update(organizationPath(office.id), imposedOn({ ...structure, polityka }, office))
      writeAuditEntry(tx, caller, {
        type: 'warning',
        action: 'POLITYKA_STRUKTURY',
        details: `Ustawienia struktury ${structure.nazwa}: ${inWords(polityka)}.`,
        orgId: office.id,
      })
    }
    return { polityka }
  })
}

/** He would shut himself out of this very switch. */
function demandOwnSecondFactor(caller: Caller, structure: Struktura, polityka: PolitykaStruktury): void {
  const isNew = polityka.wymagaj2FA && !normalizeStructurePolicy(structure.polityka).wymagaj2FA
  if (isNew && officesOf(structure).includes(caller.orgId) && !caller.session.hasSecondFactor) {
    throw new Refusal(400, say('sek.SettingsView.najpierwWlacz2faUSiebie'))
  }
}

/** For the journal, which is in Polish. */
function inWords(policy: PolitykaStruktury): string {
  const imposed = [
    policy.wymagaj2FA && 'wymagane logowanie dwuetapowe',
    policy.ochronaNazwisk !== null && `ochrona nazwisk klientów ${policy.ochronaNazwisk ? 'włączona' : 'wyłączona'}`,
    policy.polecajacy && `Polecający: ${referrerWords[policy.polecajacy]}`,
    policy.stawki && 'stawki prowizji ustala dyrektor',
    policy.dodawanieAgentow &&
      (policy.dodawanieAgentow === 'dyrektor' ? 'agentów dodaje dyrektor' : 'agentów zatwierdza dyrektor'),
    policy.rodzajeSprzedazy && 'rodzaje ubezpieczeń ustala dyrektor',
    policy.ofertaKlienta && 'wspólna oferta dla klientów',
  ]
  return imposed.filter(Boolean).join(', ') || 'o wszystkim decydują biura'
}

const referrerWords = { wszyscy: 'dodają wszyscy', menadzer: 'dodaje tylko menadżer', wylaczone: 'wyłączeni' }
