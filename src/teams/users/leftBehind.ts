import type { LeftBehind } from '@/core/records/team'
import { translate } from '@/core/text'
import { UserError } from '@/core/userError'
import { callRoute } from '@/platform/callFunction'

/** By the agent's uid: what nobody would look after without him. */
export async function readLeftBehind(uidy: readonly string[]): Promise<Readonly<Record<string, LeftBehind>>> {
  const { ok, answer } = await callRoute<{ zostawia: Record<string, LeftBehind> }>('/api/rekrutacja/menadzer', {
    akcja: 'zostawia',
    uidy,
  })
  if (!ok || !answer.zostawia) throw new UserError(answer.error ?? '')
  return answer.zostawia
}

/** Empty when he has no clients. */
export function leftBehindText({ klienci, spotkania, terminy }: LeftBehind): string {
  return klienci > 0 ? translate('sek.UserManagementView.zostawiKlientow', { klienci, spotkania, terminy }) : ''
}
