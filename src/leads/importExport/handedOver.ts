import { translate } from '@/core/text'
import { UserError } from '@/core/userError'
import { callFunction } from '@/platform/callFunction'
import { joinedRow } from './importedRow'
import type { ImportedClient } from './joinRows'

const mostAsked = 1000

/** Which of these have gone from the agent to a colleague. Only the server knows them. */
export async function findHandedOver(
  agentUid: string,
  clients: readonly ImportedClient[],
): Promise<Set<ImportedClient>> {
  const found = new Set<ImportedClient>()
  for (let start = 0; start < clients.length; start += mostAsked) {
    const some = clients.slice(start, start + mostAsked)
    const asked = some.map(({ rows }) => {
      const { name, phone, email, nip, birthdate } = joinedRow(rows)
      return { name, phone, email, nip, birthdate, numbers: rows.flatMap(({ policy }) => policy?.number || []) }
    })
    const { ok, answer } = await callFunction<{ places: number[] }>('handedOverClients', { agentUid, clients: asked })
    if (!ok || !answer.places) throw new UserError(answer.error ?? translate('app.alertImportError'))
    for (const place of answer.places) found.add(some[place])
  }
  return found
}
