import { UserError } from '@/core/texts/userError'
import { callFunction, explainOffline } from '@/platform/callFunction'

/** The server's "no". `pola` holds a text for each wrong field of a form. */
export class ServerRefusal extends UserError {
  constructor(
    message: string,
    readonly pola: Record<string, string> | null,
  ) {
    super(message)
  }
}

type Request = { akcja: string } & Record<string, unknown>

async function ask<Answer>(name: string, body: Request): Promise<Answer> {
  const result = await callFunction<Answer & { pola: Record<string, string> }>(name, body).catch((error: unknown) => {
    throw explainOffline(error)
  })
  const { answer, ok, status } = result
  if (ok && answer.ok) return answer as Answer
  throw new ServerRefusal(answer.message || answer.error || `HTTP ${status}`, answer.pola ?? null)
}

/** Whatever changes referrers, their referrals and rewards. Its errors carry the sentence to show. */
export function wywolajPolecajacyMenadzer<Answer = object>(body: Request): Promise<Answer> {
  return ask<Answer>('polecajacyMenadzer', body)
}

/** The agent's side of the clients' portal. */
export function callPanelKlientaAgent<Answer = object>(body: Request): Promise<Answer> {
  return ask<Answer>('panelKlientaAgent', body)
}
