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

/** For the question whether to switch somebody off. Empty when he has no clients. */
export async function leftBehindText(uid: string): Promise<string> {
  try {
    const { klienci, spotkania, terminy } = (await readLeftBehind([uid]))[uid]
    return klienci > 0 ? translate('sek.UserManagementView.zostawiKlientow', { klienci, spotkania, terminy }) : ''
  } catch {
    return translate('sek.UserManagementView.nieWiadomoIluKlientow')
  }
}
