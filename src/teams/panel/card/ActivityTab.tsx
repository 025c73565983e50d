/*
 * Shows a person's calls, meetings and e-mails beside the team's mean, then his latest actions,
 * then a grid of calls by weekday and hour. The figures arrive ready in w and wynik, and the tab
 * keeps no state. busiestDay decides both the caption under the grid and whether the grid is
 * dimmed, and czasWzgledny words the time of each action.
 */
import type { Moment } from '@/core/time/readTimes'
import { dateFormat } from '@/core/texts/intlFormats'
import { section } from '@/core/texts/text'
import { addLocalDays, localDateKey } from '@/core/time/today'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { WynikiZespolu } from '@/reports/team/teamResults'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { IconTile } from '@/ui/IconTile'
import { ListRow } from '@/ui/ListRow'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import { HeatGrid } from '../HeatGrid'
import { ikonaDzialania, nazwyDniRoboczych, skrotyDniRoboczych } from '../panelTables'

interface Props {
  w: WynikOsoby
  wynik: WynikiZespolu
  /**
   * Without it the rows of actions are still drawn, but a click does nothing.
   */
  navigateToLead?: (leadId: string) => void
}

const timeOfDay = dateFormat({ hour: '2-digit', minute: '2-digit' })
const dayAndMonth = dateFormat({ day: '2-digit', month: '2-digit' })
const text = section('sek.PanelZespolu')

/** "dziś 14:05", "wczoraj 14:05" or "07.03 14:05". */
export function czasWzgledny(ms: number, now: Moment = Date.now()): string {
  const g = timeOfDay().format(ms)
  // Calendar days are compared, not hours gone by: something from 23:50 is already "yesterday" at
  // 00:10. Older moments show day and month without the year.
  const day = localDateKey(ms)
  if (day === localDateKey(now)) return text('dzisGodz', { g })
  if (day === localDateKey(addLocalDays(now, -1))) return text('wczorajGodz', { g })
  return `${dayAndMonth().format(ms)} ${g}`
}

/**
 * Ten labels, "8" to "17". The counts of a day in w.godziny are laid under them by position, so
 * they must start at eight as well.
 */
const hours = Array.from({ length: 10 }, (_, place) => String(place + 8))

/** Null when nobody was called. Of equally busy days the first. */
export function busiestDay(hoursByDay: readonly (readonly number[])[]): number | null {
  // Days with the counts [0, 2], [3, 1] and [4, 0] give the sums 2, 4 and 4. The highest is 4, and
  // indexOf finds it first at place 1, so the second day is returned.
  const sums = hoursByDay.map((day) => day.reduce((sum, count) => sum + count, 0))
  const highest = Math.max(...sums)
  // Math.max of no days is -Infinity, so an empty list ends in null just like a week of zeros.
  return highest > 0 ? sums.indexOf(highest) : null
}

/** How much the person does, and when. */
export function ActivityTab({ w, wynik, navigateToLead }: Props) {
  const { t } = useText('sek.PanelZespolu')
  const { srednia } = wynik.razem
  // The place is looked up in nazwyDniRoboczych, and the grid pairs the same places with
  // skrotyDniRoboczych. w.godziny must therefore list the days in the order of both.
  const busiest = busiestDay(w.godziny)
  // Label, the person's own value, the team's mean. A value equal to the mean is already coloured
  // as a success.
  const figures: [string, number, number][] = [
    [t('telefony'), w.telefony, srednia.telefony],
    [t('spotkania'), w.spotkania, srednia.spotkania],
    [t('emaile'), w.emaile, srednia.emaile],
  ]

  return (
    <>
      <StatGroup>
        {figures.map(([name, value, mean]) => (
          <StatTile
            key={name}
            label={t('wMiesiacu', { a: name })}
            value={value}
            note={
              <span className={value >= mean ? 'text-success-text' : 'text-danger-text'}>
                {t('sredniaZespolu2', { a: mean })}
              </span>
            }
          />
        ))}
      </StatGroup>
      {w.spotkaniaNieodbyte > 0 && (
        <p className="text-sm text-soft">
          {t('spotkaniaNieodbyte')}
          <b>{w.spotkaniaNieodbyte}</b>.
        </p>
      )}
      <Card flush={w.dzialania.length > 0} title={t('ostatnieDzialania')}>
        {w.dzialania.length === 0 && <p className="text-sm text-muted">{t('brakDzialan')}</p>}
        {w.dzialania.map(({ typ, opis, klient, tresc, ms, leadId }, place) => (
          <ListRow
            key={place}
            leading={<IconTile icon={ikonaDzialania(typ)} />}
            title={klient ? `${opis}: ${klient}` : opis}
            text={tresc}
            onClick={() => navigateToLead?.(leadId)}
          >
            <span className="num flex-none text-xs text-muted">{czasWzgledny(ms)}</span>
          </ListRow>
        ))}
      </Card>
      <Card title={t('kiedyDzwoni')}>
        <div className={classes(busiest === null && 'opacity-60')}>
          <HeatGrid
            columns={hours}
            rows={skrotyDniRoboczych().map((label, day) => ({ label, counts: w.godziny[day] }))}
            steps={[0.25, 0.5, 0.75]}
            titleOf={(day, hour, count) => `${day} ${hour}:00: ${count}`}
          />
        </div>
        <p className="caption mt-2">
          {busiest === null
            ? t('brakKliknieciWTrackerze')
            : t('najwiecejTelefonow', { a: nazwyDniRoboczych()[busiest] })}
        </p>
      </Card>
    </>
  )
}
