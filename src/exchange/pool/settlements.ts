// The server function that keeps bonus money, and the words for its ledger.
import type { WpisPuli } from '@/core/records/exchange'
import type { Translate } from '@/core/texts/text'
import { translate } from '@/core/texts/text'
import { errorCode, UserError } from '@/core/texts/userError'
import { callFunction, explainOffline } from '@/platform/callFunction'

/** Throws the sentence to show unless the server says that it is done. */
export async function wywolajRozliczenia<Answer = object>(akcja: string, pola: object = {}): Promise<Answer> {
  const { ok, answer } = await callFunction<Answer>('rozliczenia', { ...pola, akcja }).catch((error: unknown) => {
    throw errorCode(error) === 'auth/user-token-expired'
      ? new UserError(translate('rozl.bladSesji'))
      : explainOffline(error)
  })
  if (!ok || answer.ok !== true) throw new UserError(answer.error || translate('rozl.bladSerwera'))
  return answer as Answer
}

const entryTypeKeys = new Map([
  ['rozdzial', 'rozl.typRozdzial'],
  ['cofniecie', 'rozl.typCofniecie'],
  ['zakup_z_premii', 'rozl.typZakup'],
  ['doladowanie', 'rozl.typDoladowanie'],
  ['zwrot', 'rozl.typZwrot'],
])

export function nazwaTypuWpisu(t: Translate, typ: string): string {
  const key = entryTypeKeys.get(typ)
  return key ? t(key) : typ
}

const withoutDescription = ['doladowanie', 'zakup_z_premii']

export function opisWpisuPuli({ typ, opis }: Pick<WpisPuli, 'typ' | 'opis'>): string {
  return withoutDescription.includes(typ) ? '' : (opis ?? '')
}

const inflows = ['doladowanie', 'cofniecie', 'zwrot']

export function isInflow({ typ }: Pick<WpisPuli, 'typ'>): boolean {
  return inflows.includes(typ)
}
