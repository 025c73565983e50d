import { Download } from 'lucide-react'
import type { WpisPuli } from '@/core/records/exchange'
import { dzisIso, poczatekMiesiacaIso } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { useShownDay } from '@/ui/useShownDay'
import { useText } from '@/ui/useText'
import { leftToTakeBack } from './bonusAmounts'
import { LedgerRow } from './LedgerRow'

interface Props {
  wpisy: readonly WpisPuli[]
  hasMore: boolean
  isBusy: boolean
  onMore: () => unknown
  onTakeBack: (wpis: WpisPuli) => unknown
  onExport: (od: string, to: string) => unknown
}

export function PoolLedger({ wpisy, hasMore, isBusy, onMore, onTakeBack, onExport }: Props) {
  const { t } = useText('rozl')
  const [od, setOd] = useShownDay(poczatekMiesiacaIso())
  const [to, setTo] = useShownDay(dzisIso())

  return (
    <Card
      title={t('dziennik')}
      actions={
        <div className="flex flex-wrap items-end gap-2">
          <Field label={t('od')} className="w-36 touch:w-40">
            <DateInput size="md" value={od} onChange={setOd} />
          </Field>
          <Field label={t('do')} className="w-36 touch:w-40">
            <DateInput size="md" value={to} onChange={setTo} />
          </Field>
          <Button saves icon={Download} disabled={isBusy || !od || !to} onClick={() => onExport(od, to)}>
            {t('eksport')}
          </Button>
        </div>
      }
    >
      {wpisy.length === 0 && <p className="text-muted">{t('mojePremieBrak')}</p>}
      <ul className="divide-y">
        {wpisy.map((wpis) => (
          <LedgerRow key={wpis.id} wpis={wpis}>
            {leftToTakeBack(wpis) > 0 && (
              <Button size="sm" disabled={isBusy} onClick={() => void onTakeBack(wpis)}>
                {t('cofnij')}
              </Button>
            )}
          </LedgerRow>
        ))}
      </ul>
      {hasMore && (
        <Button className="mt-3" disabled={isBusy} onClick={onMore}>
          {t('wiecej')}
        </Button>
      )}
    </Card>
  )
}
