import { isConfirmed, type RequestConfirm } from '@/ui/confirmRequest'
import { formatMoney } from '@/core/amounts/formatAmounts'
import { translate } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { setAiToast } from '@/ui/aiToast'
import { withReport } from '../withReport'
import { orderMoney } from './orderMoney'
import { wywolajRozliczenia } from './settlements'

interface Credit {
  cel: 'portfel' | 'sms' | 'biuro' | 'struktura'
  id: string
  /** Whole grosze. */
  kwota: number
}

/** Asks with the balance before and after, then adds the money. True when it is there. */
export async function creditAccount(
  requestConfirm: RequestConfirm,
  { cel, id, kwota }: Credit,
  question: string,
  success: string,
): Promise<boolean> {
  try {
    const { saldo } = await wywolajRozliczenia<{ saldo: number }>('saldo', { cel, id })
    const [przed, po] = [saldo, saldo + kwota].map((grosze) => formatMoney(grosze / 100))
    const change = translate('rozl.saldoPrzedIPo', { przed, po })
    if (!(await isConfirmed(requestConfirm, `${question}\n\n${change}`))) return false
  } catch (error) {
    setAiToast({ type: 'error', message: errorMessage(error) })
    return false
  }
  return withReport(orderMoney('doladuj', { cel, id, kwota }), success)
}
