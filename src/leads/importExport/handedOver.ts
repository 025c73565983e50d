import { onlyFields } from '@/core/database/storedValues'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { callFunction } from '@/platform/callFunction'
import type { ImportedRow } from './importedRow'

const mostAsked = 1000

/** Rows of clients who have gone from the agent to a colleague, and rows that could be theirs. */
export interface HandedOver {
  gone: Set<ImportedRow>
  unclear: Set<ImportedRow>
}

/** Only the server knows them. */
export async function findHandedOver(agentUid: string, rows: readonly ImportedRow[]): Promise<HandedOver> {
  const found: HandedOver = { gone: new Set(), unclear: new Set() }
  for (let start = 0; start < rows.length; start += mostAsked) {
    const some = rows.slice(start, start + mostAsked)
    const body = { agentUid, rows: some.map(askedOf) }
    const { ok, answer } = await callFunction<Record<keyof HandedOver, number[]>>('handedOverClients', body)
    if (!ok || !answer.gone) throw new UserError(answer.error ?? translate('app.alertImportError'))
    for (const kind of ['gone', 'unclear'] as const)
      for (const place of answer[kind] ?? []) found[kind].add(some[place])
  }
  return found
}

function askedOf({ row, policy }: ImportedRow) {
  const client = onlyFields(row, ['leadId', 'name', 'phone', 'email', 'nip', 'birthdate', 'address'])
  return policy
    ? { ...client, policy: onlyFields(policy, ['number', 'insurer', 'product', 'startDate', 'premium']) }
    : client
}
