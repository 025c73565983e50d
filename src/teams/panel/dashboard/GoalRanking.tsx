import { tekstProcentu } from '@/core/amounts/formatAmounts'
import { nazwaLubEmail } from '@/core/people/people'
import type { WynikOsoby } from '@/reports/team/personResults'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { kolorRealizacjiCelu } from '@/ui/charts/chartColors'
import { ListRow } from '@/ui/ListRow'
import { Progress } from '@/ui/Progress'
import { useText } from '@/ui/useText'
import { Awatar } from '../Awatar'
import { kluczeSortowaniaZespolu } from '../panelTables'

interface Props {
  lista: readonly WynikOsoby[]
  otworzAgenta: (uid: string) => void
  onSetGoals?: () => void
}

/** Who has come how far with his goal. */
export function GoalRanking({ lista, otworzAgenta, onSetGoals }: Props) {
  const { t } = useText('sek.PanelZespolu')
  const reached = kluczeSortowaniaZespolu.cel
  const ranked = lista.filter(({ cel }) => cel).sort((one, other) => reached(other) - reached(one))
  const withoutGoal = lista.filter(({ osoba, cel, klienci }) => !cel && klienci > 0 && !osoba.isBlocked)

  return (
    <Card title={t('realizacjaCelow')} flush={ranked.length > 0}>
      {ranked.length === 0 && (
        <div className="flex flex-col items-start gap-3 text-sm text-soft">
          {t('niktNieMaCelu')}
          {onSetGoals && <Button onClick={onSetGoals}>{t('ustawCele')}</Button>}
        </div>
      )}
      {ranked.map((person, place) => {
        const percent = reached(person) * 100
        return (
          <ListRow
            key={person.osoba.id}
            title={nazwaLubEmail(person.osoba)}
            leading={
              <>
                <span className="num w-4 flex-none text-right text-sm text-muted">{place + 1}</span>
                <Awatar osoba={person.osoba} size="sm" />
              </>
            }
            onClick={() => otworzAgenta(person.osoba.id)}
          >
            <span className="flex w-24 flex-none items-center gap-2">
              <Progress className="flex-1" value={percent} color={kolorRealizacjiCelu(percent)} />
              <span className="num w-10 text-right text-sm font-medium">{tekstProcentu(percent)}</span>
            </span>
          </ListRow>
        )
      })}
      {ranked.length > 0 && withoutGoal.length > 0 && <NamesWithoutGoal people={withoutGoal} />}
    </Card>
  )
}

function NamesWithoutGoal({ people }: { people: readonly WynikOsoby[] }) {
  const { t } = useText('sek.PanelZespolu')
  const names = people.map(({ osoba }) => nazwaLubEmail(osoba).split(' ')[0])
  return <p className="caption border-t px-4 py-2.5">{`${t('bezCelu')}${names.join(', ')}.`}</p>
}
