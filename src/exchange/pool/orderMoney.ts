import { newId } from '@/core/database/ids'
import { minutaMs } from '@/core/time/days'
import { wywolajRozliczenia } from './settlements'

const rememberedMs = 10 * minutaMs

/** Orders that no answer has come to. The money may have moved all the same. */
const unanswered = new Map<string, { zlecenie: string; until: number }>()

/** Moves money. The same order given again after a lost answer has the same id, so the server carries it out once. */
export async function orderMoney(akcja: 'rozdziel' | 'doladuj', pola: object): Promise<void> {
  const order = JSON.stringify([akcja, pola])
  const known = unanswered.get(order)
  const zlecenie = known && known.until > Date.now() ? known.zlecenie : newId()
  unanswered.set(order, { zlecenie, until: Date.now() + rememberedMs })
  await wywolajRozliczenia(akcja, { ...pola, zlecenie })
  unanswered.delete(order)
}
