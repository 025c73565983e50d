import { nazwaLubEmail } from '@/core/people/people'
import { czyRolaMenadzera } from '@/core/people/roles'
import type { PodsumowanieTygodnia } from '@/core/records/team'
import type { OsobaBiura } from '@/reports/statistics'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'
import { Awatar } from '../panel/Awatar'
import { MoodBadge } from './MoodBadge'

interface Props {
  ludzie: readonly OsobaBiura[]
  podsumowania: readonly PodsumowanieTygodnia[]
  /** As `tydzienPodsumowania` gives it. */
  tydzien: string
  onRead: () => void
}

/** How the agents say that their week went. */
export function MoodsCard({ ludzie, podsumowania, tydzien, onRead }: Props) {
  const { t } = useText('sek.ZespolView')
  const agents = ludzie.filter((person) => !czyRolaMenadzera(person))
  const summaryOf = (uid: string) => podsumowania.find((one) => one.agentUid === uid && one.tydzien === tydzien)
  if (agents.length === 0) return null
  const filledIn = agents.filter(({ id }) => summaryOf(id)).length

  return (
    <Card
      title={t('nastrojeZespolu', { a: tydzien.slice(-2) })}
      text={t('wypelniloPodsumowanie', { a: filledIn, b: agents.length })}
    >
      <ul className="flex flex-col gap-1.5 text-sm">
        {agents.map((person) => {
          const summary = summaryOf(person.id)
          return (
            <li key={person.id} className="flex items-center gap-2">
              <Awatar osoba={person} size="sm" />
              <span className="min-w-0 flex-1 truncate">{nazwaLubEmail(person)}</span>
              {summary ? (
                <MoodBadge nastroj={summary.nastroj} />
              ) : (
                <span className="text-xs text-muted">{t('brakPodsumowania')}</span>
              )}
            </li>
          )
        })}
      </ul>
      {filledIn > 0 && (
        <Button block className="mt-3" onClick={onRead}>
          {t('czytajOdpowiedzi')}
        </Button>
      )}
    </Card>
  )
}
