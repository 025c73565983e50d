import type { Absence } from '@/core/records/office'
import type { UprawnieniaAgenta } from '@/core/records/team'
import { translateStoredValue } from '@/core/texts/text'

/** Everybody's licences and absences, wherever an absence was entered. */
export function papersByPerson(
  licences: readonly UprawnieniaAgenta[],
  absences: readonly Absence[],
): Record<string, UprawnieniaAgenta> {
  const byPerson = new Map(licences.map((one) => [one.agentUid, one]))
  for (const { userUid, orgId, from, to, kind, substituteName, fromCard } of absences) {
    if (fromCard) continue
    const known = byPerson.get(userUid) ?? { agentUid: userUid, orgId }
    const reported = { od: from, do: to, powod: translateStoredValue(kind), zastepstwo: substituteName }
    byPerson.set(userUid, { ...known, nieobecnosci: [...(known.nieobecnosci ?? []), reported] })
  }
  return Object.fromEntries(byPerson)
}
