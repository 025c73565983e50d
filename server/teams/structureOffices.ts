// Sign-in, masking and the referrers read an office's own record, so whatever its structure imposes is written there.
import type { Stored, Transaction } from '@/core/database/documents'
import { organizationPath } from '@/core/database/paths'
import { czyOchronaDanych } from '@/core/leads/maskLead'
import { isPolicyAspectImposed, normalizeStructurePolicy } from '@/core/people/structurePolicy'
import { onlyFields } from '@/core/database/storedValues'
import type { Organization, OwnSwitches, Struktura } from '@/core/records/organization'

/** The switches of each thing that a structure can decide. */
const switchesOf = {
  '2fa': ['require2FA'],
  ochrona: ['ochronaDanychAgentow'],
  polecajacy: ['polecajacyWylaczone', 'polecajacyTylkoMenadzer'],
} as const

const aspects = Object.keys(switchesOf) as (keyof typeof switchesOf)[]

/** As the office has chosen, before anything is imposed on it. */
function ownSwitches(office: Partial<Organization>): Required<OwnSwitches> {
  return {
    require2FA: office.require2FA === true,
    ochronaDanychAgentow: czyOchronaDanych(office),
    polecajacyWylaczone: office.polecajacyWylaczone === true,
    polecajacyTylkoMenadzer: office.polecajacyTylkoMenadzer === true,
  }
}

function pick(switches: OwnSwitches, aspect: keyof typeof switchesOf): OwnSwitches {
  return onlyFields(switches, switchesOf[aspect])
}

const together = (switches: OwnSwitches[]): OwnSwitches => Object.assign({}, ...switches)

/** What an office's record gets from its structure. What is no longer imposed is again as the office had chosen it. */
export function imposedOn(
  { id: strukturaId, nazwa, polityka }: Stored<Struktura>,
  office: Partial<Organization> = {},
): Partial<Organization> {
  const policy = normalizeStructurePolicy(polityka)
  const { wymagaj2FA, ochronaNazwisk, polecajacy } = policy
  const [own, kept] = [ownSwitches(office), office.politykaStruktury?.wlasne ?? {}]
  const isImposed = (aspect: (typeof aspects)[number]) => isPolicyAspectImposed({ politykaStruktury: policy }, aspect)
  const toKeep = aspects
    .filter(isImposed)
    .map((aspect) => pick(isPolicyAspectImposed(office, aspect) ? kept : own, aspect))
  const givenBack = aspects.filter((aspect) => !isImposed(aspect)).map((aspect) => pick(kept, aspect))
  return {
    strukturaId,
    strukturaNazwa: nazwa,
    politykaStruktury: { ...policy, nazwa, strukturaId, wlasne: together(toKeep) },
    ...together(givenBack),
    ...(wymagaj2FA && { require2FA: true }),
    ...(ochronaNazwisk !== null && { ochronaDanychAgentow: ochronaNazwisk }),
    ...(polecajacy && {
      polecajacyWylaczone: polecajacy === 'wylaczone',
      polecajacyTylkoMenadzer: polecajacy === 'menadzer',
    }),
  }
}

/** What becomes of an office that leaves its structure. */
export function freed({ politykaStruktury }: Partial<Organization>): Partial<Organization> {
  return { ...politykaStruktury?.wlasne, strukturaId: null, strukturaNazwa: null, politykaStruktury: null }
}

/** Those of the offices that still exist. */
export async function officesToChange(tx: Transaction, orgIds: readonly string[]): Promise<Stored<Organization>[]> {
  const offices = await Promise.all(orgIds.map((orgId) => tx.find<Organization>(organizationPath(orgId))))
  return offices.filter((office) => office !== null)
}
