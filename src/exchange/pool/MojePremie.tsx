import { useEffect, useState } from 'react'
import { formatMoney } from '@/core/amounts/formatAmounts'
import type { SaldoGieldy, WpisPuli } from '@/core/records/exchange'
import { errorMessage } from '@/core/texts/userError'
import { Fact } from '@/ui/Fact'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { useLatest } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { LedgerRow } from './LedgerRow'
import { wywolajRozliczenia } from './settlements'

interface Bonuses {
  saldo: SaldoGieldy
  wpisy: WpisPuli[]
}

const received = ['rozdzial', 'zwrot', 'doladowanie']

/** What somebody has on the exchange, and where his bonus money came from and went. */
export function MojePremie() {
  const { t } = useText('rozl')
  const latest = useLatest()
  const [bonuses, setBonuses] = useState<Bonuses | null>(null)
  const [failure, setFailure] = useState('')
  const [round, setRound] = useState(0)

  useEffect(() => {
    latest(wywolajRozliczenia<Bonuses>('mojePremie')).then(setBonuses, (error: unknown) =>
      setFailure(errorMessage(error)),
    )
  }, [latest, round])

  function retry() {
    setFailure('')
    setRound(round + 1)
  }

  if (failure) return <LoadFailed text={failure} onRetry={retry} />
  if (!bonuses) return <Loading text={t('ladowanie')} />
  const { saldo, wpisy } = bonuses
  return (
    <div className="flex flex-col gap-2">
      <div className="grid grid-cols-2 gap-x-4">
        <Fact label={t('saldoWlasne')}>
          <span className="num">{formatMoney(saldo.wlasne, 'zł')}</span>
        </Fact>
        <Fact label={t('saldoPremia')}>
          <span className="num">{formatMoney(saldo.premia, 'zł')}</span>
        </Fact>
      </div>
      {wpisy.length === 0 && <p className="text-muted">{t('mojePremieBrak')}</p>}
      <ul className="divide-y">
        {wpisy.map((wpis) => (
          <LedgerRow key={wpis.id} wpis={wpis} isIn={received.includes(wpis.typ)} />
        ))}
      </ul>
    </div>
  )
}
