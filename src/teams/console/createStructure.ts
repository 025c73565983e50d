/*
 * Asks the `strukturaZarzadzaj` function to create a structure, and throws a `UserError` with its
 * message, or a general text, when it refuses.
 */
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { callFunction } from '@/platform/callFunction'

export async function createStructure(nazwa: string): Promise<void> {
  const { ok, answer } = await callFunction('strukturaZarzadzaj', { akcja: 'utworz', nazwa })
  if (!ok) throw new UserError(answer.message || translate('sek.agenciStruktury.bladSerwera'))
}
