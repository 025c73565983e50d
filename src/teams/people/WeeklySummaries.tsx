import { nazwaLubEmail } from '@/core/people/people'
import type { Stored } from '@/core/database/documents'
import type { PodsumowanieTygodnia } from '@/core/records/team'
import type { OsobaBiura } from '@/reports/statistics'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Count } from '@/ui/Count'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { Awatar } from '../panel/Awatar'
import { MoodBadge } from './MoodBadge'
import { SummaryText } from './PodsumowanieAgenta'

interface Props {
  ludzie: readonly OsobaBiura[]
  podsumowania: readonly Stored<PodsumowanieTygodnia>[]
  onOpen: (agentUid: string) => void
}

/** What the agents wrote about their weeks, the newest first. */
export function WeeklySummaries({ ludzie, podsumowania, onOpen }: Props) {
  const { t } = useText('sek.ZespolView')
  const known = podsumowania.flatMap((summary) => {
    const person = ludzie.find(({ id }) => id === summary.agentUid)
    return person ? { summary, person } : []
  })
  const weeks = [...new Set(known.map(({ summary }) => summary.tydzien))].sort().reverse()

  return (
    <Card flush={weeks.length > 0} title={t('podsumowaniaTygodnia')}>
      {weeks.length === 0 && <p className="text-sm text-muted">{t('brakPodsumowan')}</p>}
      {weeks.map((week, place) => {
        const summaries = known.filter(({ summary }) => summary.tydzien === week)
        return (
          <div key={week} className="border-t px-4">
            <Section
              defaultOpen={place === 0}
              title={t('tydzienNr', { a: week.slice(-2) })}
              badge={<Count value={summaries.length} />}
            >
              <ul className="divide-y">
                {summaries.map(({ summary, person }) => (
                  <li key={summary.id} className="flex flex-col gap-2 py-3">
                    <div className="flex flex-wrap items-center gap-2">
                      <Awatar osoba={person} size="sm" />
                      <span className="min-w-0 truncate font-medium">{nazwaLubEmail(person)}</span>
                      <MoodBadge nastroj={summary.nastroj} />
                      {summary.odpowiedz && <Badge tone="success">{t('odpowiedziano')}</Badge>}
                      <Button size="sm" className="ml-auto" onClick={() => onOpen(person.id)}>
                        {t('otworzRozmowy')}
                      </Button>
                    </div>
                    <SummaryText podsumowanie={summary} />
                  </li>
                ))}
              </ul>
            </Section>
          </div>
        )
      })}
    </Card>
  )
}
