import type { LeftBehind } from '@/core/records/team'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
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

export function askedToDelete(question: string, uid: string): Promise<string> {
  return askedWithLeftBehind(`${question}\n\n${translate('sek.UserManagementView.usuniecieOstateczne')}`, uid)
}

/** The question whether to switch somebody off or to delete him, with what he leaves without an adviser. */
export async function askedWithLeftBehind(question: string, uid: string): Promise<string> {
  try {
    const { klienci, spotkania, terminy, listy, wypozyczeni } = (await readLeftBehind([uid]))[uid]
    const left = [
      klienci > 0 && translate('sek.UserManagementView.zostawiKlientow', { klienci, spotkania, terminy }),
      listy > 0 && translate('sek.UserManagementView.niewyslaneListy', { listy }),
      wypozyczeni > 0 && translate('sek.UserManagementView.oddaWypozyczonych', { wypozyczeni }),
    ]
    return [question, left.filter(Boolean).join('\n')].filter(Boolean).join('\n\n')
  } catch {
    return `${question}\n\n${translate('sek.UserManagementView.nieWiadomoIluKlientow')}`
  }
}
