import { CalendarOff, ChevronLeft, ChevronRight, EyeOff, RefreshCw, UsersRound, WandSparkles } from 'lucide-react'
import type { CalendarMode } from '@/core/records/calendar'
import { Button, type ButtonProps } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'

export type CalendarWindow = 'planner' | 'blocks' | 'sync'

interface Props {
  title: string
  subtitle: string
  mode: CalendarMode
  /** Null where the calendar is somebody else's, who blocks its hours and shares it himself. */
  hasBlocks: boolean | null
  hidesOwn: boolean
  /** Null for somebody who has no team. */
  showsTeam: boolean | null
  onMode: (mode: CalendarMode) => void
  onStep: (steps: number) => void
  onToday: () => void
  onHideOwn: (isOn: boolean) => void
  onShowTeam: (isOn: boolean) => void
  onOpen: (window: CalendarWindow) => void
}

const stepKeys = {
  day: ['calendar.previousDay', 'calendar.nextDay'],
  week: ['calendar.previousWeek', 'calendar.nextWeek'],
  month: ['calendar.previousMonth', 'calendar.nextMonth'],
}

export function CalendarBar(props: Props) {
  const { title, subtitle, mode, hasBlocks, hidesOwn, showsTeam, onStep, onOpen } = props
  const { t } = useText()
  const [previous, next] = stepKeys[mode]

  return (
    <header className="@container z-sticky flex-none border-b bg-surface px-3 not-low:@2xl/area:sticky @2xl/area:top-0 @2xl/area:px-5">
      <div className="flex items-center gap-2 narrow:flex-wrap narrow:py-2 @2xl/area:h-16">
        <div className="flex min-w-0 items-center gap-1 narrow:w-full">
          {/* As wide as the longest month, so that the arrows stay under the pointer. */}
          <div className="min-w-0 narrow:flex-1 @2xl/area:w-48">
            <h1 className="page-title truncate" aria-live="polite">
              {title}
            </h1>
            <p className="caption truncate" title={subtitle}>
              {subtitle}
            </p>
          </div>
          <IconButton label={t(previous)} icon={ChevronLeft} onClick={() => onStep(-1)} />
          <Button onClick={props.onToday}>{t('calendar.today')}</Button>
          <IconButton label={t(next)} icon={ChevronRight} onClick={() => onStep(1)} />
        </div>

        <div className="flex items-center narrow:flex-1 @2xl/area:ml-auto @5xl:gap-1">
          <Tool icon={WandSparkles} onClick={() => onOpen('planner')}>
            {t('sek.CalendarView.smartPlaner')}
          </Tool>
          {hasBlocks !== null && (
            <>
              <Tool
                icon={CalendarOff}
                title={t('blokadyKalendarza.podpowiedz')}
                pressed={hasBlocks}
                onClick={() => onOpen('blocks')}
              >
                {t('blokadyKalendarza.przycisk')}
              </Tool>
              <IconButton
                className="narrow:w-10"
                label={t('calendarSync.button')}
                title={t('calendarSync.title')}
                icon={RefreshCw}
                onClick={() => onOpen('sync')}
              />
            </>
          )}
          <Tool
            icon={EyeOff}
            title={t('sek.CalendarView.ukrywaWWidokuWpisyPrywatneNic')}
            pressed={hidesOwn}
            onClick={() => props.onHideOwn(!hidesOwn)}
          >
            {hidesOwn ? t('sek.CalendarView.tylkoKlienci') : t('sek.CalendarView.ukryjPrywatne')}
          </Tool>
          {showsTeam !== null && (
            <Tool icon={UsersRound} pressed={showsTeam} onClick={() => props.onShowTeam(!showsTeam)}>
              {showsTeam ? t('calendar.myCalendar') : t('calendar.team')}
            </Tool>
          )}
        </div>

        <Segments
          className="flex-none narrow:*:px-2"
          label={t('calendar.range')}
          options={[
            { value: 'day', label: t('calendar.day') },
            { value: 'week', label: t('calendar.week') },
            { value: 'month', label: t('calendar.month') },
          ]}
          value={mode}
          onChange={props.onMode}
        />
      </div>
    </header>
  )
}

/** Only its icon shows where the bar is too narrow for the words. */
function Tool({ children, title = children, ...button }: ButtonProps & { children: string }) {
  return (
    <Button
      {...button}
      variant="ghost"
      title={title}
      className="narrow:w-10 @2xl/area:@max-[68rem]:w-8 @max-[68rem]:px-0 @max-[68rem]:[&>span]:sr-only"
    >
      {children}
    </Button>
  )
}
