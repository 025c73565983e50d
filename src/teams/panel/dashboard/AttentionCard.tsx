import { CircleCheck } from 'lucide-react'
import { useState } from 'react'
import type { SygnalMenadzera } from '@/reports/team/managerSignals'
import type { WynikOsoby } from '@/reports/team/personResults'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { kolorWagiSygnalu } from '@/ui/charts/chartColors'
import { Dot } from '@/ui/Dot'
import { ExpandableText } from '@/ui/ExpandableText'
import { IconTile } from '@/ui/IconTile'
import { useText } from '@/ui/useText'
import { Awatar } from '../Awatar'
import { ikonaSygnalu, zakladkaKartyDlaSygnalu, type ZakladkaKarty, type ZakladkaZespolu } from '../panelTables'

interface Props {
  sygnaly: readonly SygnalMenadzera[]
  lista: readonly WynikOsoby[]
  otworzAgenta: (uid: string, tab?: ZakladkaKarty) => void
  otworzKandydata: (id: string) => void
  idzDo: (tab: ZakladkaZespolu) => void
  pokazBezDoradcy?: () => void
}

const shownAtFirst = 8

/** What the manager should look at, the gravest first. */
export function AttentionCard({ sygnaly, lista, otworzAgenta, otworzKandydata, idzDo, pokazBezDoradcy }: Props) {
  const { t } = useText('sek.PanelZespolu')
  const [isExpanded, setIsExpanded] = useState(false)
  const shown = isExpanded ? sygnaly : sygnaly.slice(0, shownAtFirst)

  function follow({ kandydat, kto, typ, zakladka, bezDoradcy }: SygnalMenadzera) {
    if (kandydat) otworzKandydata(kandydat)
    else if (kto) otworzAgenta(kto, zakladkaKartyDlaSygnalu(typ))
    else if (bezDoradcy) pokazBezDoradcy?.()
    else idzDo(zakladka ?? 'agenci')
  }

  return (
    <Card
      title={t('wymagaTwojejUwagi', { n: sygnaly.length })}
      text={t('systemWyszukujeToSam')}
      flush={sygnaly.length > 0}
    >
      {sygnaly.length === 0 && (
        <p className="flex items-center gap-1.5 text-sm font-medium text-success-text">
          <CircleCheck size={16} />
          {t('nicPilnego')}
        </p>
      )}
      <ul className="divide-y border-t empty:hidden">
        {shown.map((signal, place) => {
          const person = lista.find(({ osoba }) => osoba.id === signal.kto)
          return (
            <li key={place} className="flex flex-wrap items-center gap-x-3 gap-y-2 px-4 py-2.5">
              <Dot color={kolorWagiSygnalu(signal.waga)} />
              {person ? <Awatar osoba={person.osoba} /> : <IconTile icon={ikonaSygnalu(signal.typ)} />}
              <div className="min-w-0 flex-1 basis-52">
                <p className="font-medium wrap-break-word">{signal.tytul}</p>
                <ExpandableText text={signal.opis} className="text-sm wrap-break-word text-muted" />
              </div>
              <Button size="sm" className="narrow:ml-14" onClick={() => follow(signal)}>
                {signal.akcja}
              </Button>
            </li>
          )
        })}
      </ul>
      {sygnaly.length > shownAtFirst && (
        <div className="border-t px-4 py-2">
          <Button variant="ghost" aria-expanded={isExpanded} onClick={() => setIsExpanded(!isExpanded)}>
            {isExpanded ? t('pokazMniej') : t('pokazWszystkie', { a: sygnaly.length })}
          </Button>
        </div>
      )}
    </Card>
  )
}
