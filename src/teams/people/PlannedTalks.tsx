import { CalendarClock } from 'lucide-react'
import { nazwaLubEmail } from '@/core/people/people'
import type { Stored } from '@/core/database/documents'
import type { Rozmowa1na1 } from '@/core/records/team'
import { msPerDay } from '@/core/time/days'
import { terminKrotki } from '@/core/time/formatDates'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { OsobaBiura } from '@/reports/statistics'
import { Card } from '@/ui/Card'
import { ListRow } from '@/ui/ListRow'
import { useText } from '@/ui/useText'
import { Awatar } from '../panel/Awatar'

interface Props {
  title: string
  ludzie: readonly OsobaBiura[]
  rozmowy: readonly Stored<Rozmowa1na1>[]
  teraz: number
  /** How many show; all without it. */
  limit?: number
  onOpen: (agentUid: string) => void
}

/**
 * The planned talks from yesterday on, the next one first. Below them, in the whole list, those that were neither held nor
 * called off.
 */
export function PlannedTalks({ title, ludzie, rozmowy, teraz, limit, onOpen }: Props) {
  const { t } = useText('sek.ZespolView')
  const timeOf = ({ termin }: Rozmowa1na1) => odczytajCzasMs(termin) ?? 0
  const isComing = (talk: Rozmowa1na1) => timeOf(talk) >= teraz - msPerDay
  const planned = rozmowy
    .filter((talk) => talk.status === 'zaplanowana' && (!limit || isComing(talk)))
    .sort((one, other) => Number(isComing(other)) - Number(isComing(one)) || timeOf(one) - timeOf(other))
    .flatMap((talk) => {
      const person = ludzie.find(({ id }) => id === talk.agentUid)
      return person ? { talk, person } : []
    })
    .slice(0, limit)

  return (
    <Card flush={planned.length > 0} title={title} icon={CalendarClock}>
      {planned.length === 0 && <p className="text-sm text-muted">{t('brakZaplanowanychRozmow')}</p>}
      {planned.map(({ talk, person }) => (
        <ListRow
          key={talk.id}
          leading={<Awatar osoba={person} size="sm" />}
          title={nazwaLubEmail(person)}
          text={terminKrotki(talk.termin)}
          onClick={() => onOpen(person.id)}
        />
      ))}
    </Card>
  )
}
