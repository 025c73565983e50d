import { type ComponentProps, useRef, useState } from 'react'
import { type BlockChange, isBlockOn } from '@/core/time/calendarBlocks'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { CalendarItem, CalendarMode, PlannedEvent } from '@/core/records/calendar'
import { isRealOfficeId } from '@/core/people/roles'
import { localDateKey } from '@/core/time/today'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { CalendarBar, type CalendarWindow } from './grid/CalendarBar'
import { calendarDays } from './grid/calendarDays'
import { calendarItemColor, isOwnEntry } from './grid/calendarItem'
import { monthTitle } from './grid/calendarLabels'
import {
  blocksInScope,
  type CalendarScope,
  colleagueOf,
  itemsInScope,
  scopeTitle,
  showsSeveralPeople,
} from './grid/calendarScope'
import { readConsentResult } from './sync/calendarSync'
import { CalendarSyncModal } from './sync/CalendarSyncModal'
import { DayColumns } from './grid/DayColumns'
import { EdytorBlokad } from './blocks/EdytorBlokad'
import { MonthGrid } from './grid/MonthGrid'
import { MovingArea } from './grid/MovingArea'
import { SmartPlannerModal } from './planner/SmartPlannerModal'
import { useHiddenOwnEntries, useRememberedMode } from './grid/useCalendarMemory'

interface CalendarActions {
  openMeetingEdit: (item: CalendarItem) => void
  openNewCalendarEntry: (day: string) => void
  handleEventDrop: (item: CalendarItem, day: string) => unknown
  onOpenBriefing: (item: CalendarItem) => void
  onCreateSmartPlannerEvents: (events: PlannedEvent[]) => Promise<boolean>
  onZapiszBlokady: (change: BlockChange) => Promise<void>
}

interface Props {
  scope: CalendarScope
  items: readonly CalendarItem[]
  /** The days shown. */
  range: readonly Date[]
  /** For whom the planner plans. */
  planned: Pick<ComponentProps<typeof SmartPlannerModal>, 'diary' | 'leads' | 'calendarName'>
  currentDate: Date
  calendarMode: CalendarMode
  setCurrentDate: (date: Date) => void
  setCalendarMode: (mode: CalendarMode) => void
  setViewAllCalendars: (isOn: boolean) => void
  handleCalendarNav: (steps: number) => void
  requestConfirm: RequestConfirm
  mayMove: (item: CalendarItem) => boolean
  actions: CalendarActions
}

export function CalendarView(props: Props) {
  const { scope, items, range, planned, currentDate, calendarMode, setCurrentDate, setCalendarMode, actions } = props
  const { t, language } = useText()
  const today = localDateKey(useNow())
  const [openWindow, setOpenWindow] = useState<CalendarWindow | null>(() => (readConsentResult() ? 'sync' : null))
  const [hidesOwn, setHidesOwn] = useHiddenOwnEntries()
  useRememberedMode(calendarMode, setCalendarMode)

  const inScope = itemsInScope(items, scope)
  const shown = hidesOwn ? inScope.filter((item) => !isOwnEntry(item)) : inScope
  const days = calendarDays(range, { items: shown, blocks: blocksInScope(scope), country: language, today })
  const colorOf = (item: CalendarItem) => calendarItemColor(item, showsSeveralPeople(scope) ? scope.agents : undefined)
  const ownBlocks = scope.user.kalendarzBlokady ?? []
  const closeWindow = () => setOpenWindow(null)

  const area = useRef<HTMLDivElement>(null)
  /** The days that come begin at their first appointments, wherever he had scrolled to. */
  function turn(change: () => void) {
    change()
    area.current?.scrollIntoView()
  }
  function showDay(date: Date) {
    turn(() => {
      setCurrentDate(date)
      setCalendarMode('day')
    })
  }

  return (
    <div ref={area} className="flex min-h-full flex-col">
      <CalendarBar
        title={monthTitle(currentDate, language)}
        subtitle={scopeTitle(scope, t)}
        mode={calendarMode}
        hasBlocks={scope.servedEmail ? null : ownBlocks.some(isBlockOn)}
        hidesOwn={hidesOwn}
        showsTeam={isRealOfficeId(scope.user.orgId) ? scope.viewAllCalendars : null}
        onMode={(mode) => turn(() => setCalendarMode(mode))}
        onStep={(steps) => turn(() => props.handleCalendarNav(steps))}
        onToday={() => turn(() => setCurrentDate(new Date()))}
        onHideOwn={setHidesOwn}
        onShowTeam={props.setViewAllCalendars}
        onOpen={setOpenWindow}
      />
      <MovingArea days={days} mayMove={props.mayMove} onMove={actions.handleEventDrop} onLeaveRange={setCurrentDate}>
        {calendarMode === 'month' ? (
          <MonthGrid
            days={days}
            month={currentDate.getMonth()}
            colorOf={colorOf}
            onShowDay={showDay}
            onOpen={actions.openMeetingEdit}
          />
        ) : (
          <DayColumns
            days={days}
            currentDate={currentDate}
            colorOf={colorOf}
            onShowDay={showDay}
            onOpen={actions.openMeetingEdit}
            colleagueOf={(item) => colleagueOf(item, scope)}
            onAdd={actions.openNewCalendarEntry}
            onBriefing={actions.onOpenBriefing}
          />
        )}
      </MovingArea>

      <SmartPlannerModal
        {...planned}
        isOpen={openWindow === 'planner'}
        onCreateEvents={actions.onCreateSmartPlannerEvents}
        onClose={closeWindow}
      />
      {openWindow === 'blocks' && (
        <EdytorBlokad blokady={ownBlocks} onZapisz={actions.onZapiszBlokady} onClose={closeWindow} />
      )}
      {openWindow === 'sync' && <CalendarSyncModal requestConfirm={props.requestConfirm} onClose={closeWindow} />}
    </div>
  )
}
