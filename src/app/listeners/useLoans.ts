import { useEffect } from 'react'
import { msPerDay } from '@/core/time/days'
import type { Stored } from '@/core/database/documents'
import { leadLoansCollection } from '@/core/database/paths'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { LeadLoan } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { where } from '@/platform/database'
import { readStored, writeStored } from '@/platform/deviceStore'
import { useList } from '@/ui/useLive'

/** The loans that have run out and still need the helper's closing note. A loan's last day is announced once. */
export function useLoans(uid: string, setAiToast: SetToast): Stored<LeadLoan>[] {
  const { records } = useList<LeadLoan>([leadLoansCollection], [where('helperUid', '==', uid)])

  useEffect(() => {
    const keyOf = ({ id }: Stored<LeadLoan>) => `kelvo_wsparcie_przypomnienie_${id}`
    const ending = records.filter((loan) => endsWithinADay(loan) && !readStored(keyOf(loan)))
    if (ending.length === 0) return
    for (const loan of ending) writeStored(keyOf(loan), '1')
    // In one toast: each new one replaces the last.
    setAiToast(ending.map(({ leadName = '' }) => translate('app.supportEndsSoonToast', { name: leadName })).join('\n'))
  }, [records, setAiToast])

  return records.filter(({ status, noteRequired, helperNote }) => status === 'expired' && noteRequired && !helperNote)
}

function endsWithinADay({ status, expiresAt }: LeadLoan, now = Date.now()): boolean {
  const left = (odczytajCzasMs(expiresAt) ?? 0) - now
  return status === 'active' && left > 0 && left <= msPerDay
}
