import { bledyAgentowStruktury, type StructureRefusal } from '@/core/people/structureRefusals'
import type { PolitykaStruktury } from '@/core/records/organization'
import { translate } from '@/core/text'
import { failureText, UserError } from '@/core/userError'
import { callFunction } from '@/platform/callFunction'

/** Everything about structures is changed by the server. A refusal is thrown with the sentence to show. */
export async function wywolajAgenciStruktury<Answer = object>(
  akcja: string,
  strukturaId: string,
  fields: object = {},
): Promise<Partial<Answer>> {
  const { ok, answer } = await callFunction<Answer & { kod: string }>('strukturaZarzadzaj', {
    ...fields,
    akcja,
    strukturaId,
  })
  if (ok && answer.ok === true) return answer
  const known = bledyAgentowStruktury[answer.kod as StructureRefusal]
  throw new UserError(known ? translate(known) : answer.message || answer.error || serverFailure())
}

function serverFailure(): string {
  return translate('sek.agenciStruktury.bladSerwera')
}

/** The sentence for a failed call; without a connection there is no refusal to quote. */
export function structureFailure(error: unknown): string {
  return failureText(error, serverFailure())
}

/** Changes only what is given. Gives the whole policy as the server stored it. */
export async function ustawPolitykeStruktury(
  strukturaId: string,
  polityka: Partial<PolitykaStruktury>,
): Promise<PolitykaStruktury> {
  const answer = await wywolajAgenciStruktury<{ polityka: PolitykaStruktury }>('ustawPolityke', strukturaId, {
    polityka,
  })
  return answer.polityka!
}
