import { useEffect } from 'react'
import { msPerDay } from '@/core/time/days'
import type { Stored } from '@/core/database/documents'
import { leadLoansCollection } from '@/core/paths'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { LeadLoan } from '@/core/records/lead'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { where } from '@/platform/database'
import { readStored, writeStored } from '@/platform/deviceStore'
import { useList } from '@/ui/useLive'

/** The loans that have run out and still need the helper's closing note. A loan's last day is announced once. */
export function useLoans(uid: string, setAiToast: SetToast): Stored<LeadLoan>[] {
  const { records } = useList<LeadLoan>([leadLoansCollection], [where('helperUid', '==', uid)])

  useEffect(() => {
    for (const loan of records.filter((loan) => endsWithinADay(loan))) {
      const key = `kelvo_wsparcie_przypomnienie_${loan.id}`
      if (readStored(key)) continue
      writeStored(key, '1')
      setAiToast(translate('app.supportEndsSoonToast', { name: loan.leadName ?? '' }))
    }
  }, [records, setAiToast])

  return records.filter(({ status, noteRequired, helperNote }) => status === 'expired' && noteRequired && !helperNote)
}

function endsWithinADay({ status, expiresAt }: LeadLoan, now = Date.now()): boolean {
  const left = (odczytajCzasMs(expiresAt) ?? 0) - now
  return status === 'active' && left > 0 && left <= msPerDay
}
