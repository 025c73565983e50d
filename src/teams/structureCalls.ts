import { changedValues } from '@/core/merging/changedValues'
import { onlyFields } from '@/core/database/storedValues'
import type { FormDraft, Replaced } from '@/core/merging/mergeForm'
import { bledyAgentowStruktury, type StructureRefusal } from '@/core/people/structureRefusals'
import type { PolitykaStruktury } from '@/core/records/organization'
import { translate } from '@/core/texts/text'
import { failureText, UserError } from '@/core/texts/userError'
import { callFunction } from '@/platform/callFunction'
import { sendForm } from '@/ui/saveForm'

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

/** Stores only what was changed. Gives the whole policy as it is then, or null when the director goes back to the form. */
export async function ustawPolitykeStruktury(
  strukturaId: string,
  { opened, edited }: FormDraft<PolitykaStruktury>,
): Promise<PolitykaStruktury | null> {
  const polityka = changedValues(opened, edited)
  const przed = onlyFields(opened, Object.keys(polityka))
  const answer = await sendForm(
    (pokazane) => wywolajAgenciStruktury<PolicyAnswer>('ustawPolityke', strukturaId, { polityka, przed, pokazane }),
    ({ zastapi }) => zastapi,
  )
  return answer?.polityka ?? null
}

interface PolicyAnswer {
  polityka: PolitykaStruktury
  /** What another director has changed meanwhile: nothing is stored before it was shown. */
  zastapi?: Replaced[]
}
