import type { ReactNode } from 'react'
import { formatMoney } from '@/core/amounts/formatAmounts'
import type { WpisPuli } from '@/core/records/exchange'
import { formatDateTime } from '@/core/time/formatDates'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'
import { isInflow, nazwaTypuWpisu, opisWpisuPuli } from './settlements'

interface Props {
  wpis: WpisPuli
  /** To whom it came in; a pool's own entries say so by their kind. */
  isIn?: boolean
  /** A button at its end. */
  children?: ReactNode
}

export function LedgerRow({ wpis, isIn = isInflow(wpis), children }: Props) {
  const { t } = useText()
  const { typ, odbiorca, kiedy, ktoEmail, kwota, cofnieto = 0 } = wpis
  return (
    <li className="flex flex-wrap items-center gap-x-3 gap-y-1 py-2.5">
      <div className="min-w-0 flex-1 basis-52">
        <p className="font-medium">{[nazwaTypuWpisu(t, typ), odbiorca].filter(Boolean).join(': ')}</p>
        <p className="caption wrap-anywhere">
          {[formatDateTime(kiedy), opisWpisuPuli(wpis), ktoEmail].filter(Boolean).join(' · ')}
        </p>
        {typ === 'rozdzial' && cofnieto > 0 && (
          <p className="caption">{t('rozl.cofnieto', { kwota: formatMoney(cofnieto, 'zł') })}</p>
        )}
      </div>
      <strong className={classes('num', isIn && 'text-success-text')}>
        {isIn ? '+' : '−'}
        {formatMoney(kwota, 'zł')}
      </strong>
      {children}
    </li>
  )
}
