import { Activity, CircleCheck, Target, TrendingDown } from 'lucide-react'
import type { SygnalBiura } from '@/reports/structure/structureRanking'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { kolorWagiSygnalu } from '@/ui/charts/chartColors'
import { Dot } from '@/ui/Dot'
import { IconTile } from '@/ui/IconTile'
import { useText } from '@/ui/useText'

interface Props {
  sygnaly: readonly SygnalBiura[]
  wejdzDoBiura: (orgId: string) => void
}

const icons = { spadek: TrendingDown, aktywnosc: Activity, cel: Target }

/** Which offices need their director, the gravest matter first. */
export function SygnalyBiur({ sygnaly, wejdzDoBiura }: Props) {
  const { t } = useText('strukturaDyrektor')
  return (
    <Card title={t('sygnalyTytul', { n: sygnaly.length })} text={t('sygnalyOpis')}>
      {sygnaly.length === 0 && (
        <p className="flex items-center gap-1.5 text-sm font-medium text-success-text">
          <CircleCheck size={16} />
          {t('sygnalyBrak')}
        </p>
      )}
      <ul className="-mx-4 divide-y border-t empty:hidden">
        {sygnaly.map(({ orgId, typ, waga, tytul, opis }) => (
          <li key={`${orgId}-${typ}`} className="flex flex-wrap items-center gap-x-3 gap-y-2 px-4 py-2.5">
            <Dot color={kolorWagiSygnalu(waga)} />
            <IconTile icon={icons[typ]} />
            <div className="min-w-0 flex-1 basis-52">
              <p className="font-medium wrap-break-word">{tytul}</p>
              <p className="text-sm wrap-break-word text-muted">{opis}</p>
            </div>
            <Button size="sm" className="narrow:ml-14" onClick={() => wejdzDoBiura(orgId)}>
              {t('otworzBiuro')}
            </Button>
          </li>
        ))}
      </ul>
      <p className="caption mt-2">{t('sygnalyUprawnienia')}</p>
    </Card>
  )
}
