// What the device remembers of the calendar screen.
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import type { CalendarMode } from '@/core/records/calendar'
import { localDateKey } from '@/core/time/today'
import { readStored, writeStored } from '@/platform/deviceStore'

const modeKey = 'kelvo_calendar_view_mode'
const modeDayKey = 'kelvo_calendar_pref_date'
const hidePrivateKey = 'kelvo_calendar_hide_private'

/** A mode lasts until the first visit of the next day, which starts with the week. */
function rememberedMode(): CalendarMode {
  const mode = readStored(modeDayKey) === localDateKey() ? readStored(modeKey) : null
  return mode === 'day' || mode === 'month' ? mode : 'week'
}

export function useRememberedMode(mode: CalendarMode, setMode: (mode: CalendarMode) => void): void {
  const [startMode] = useState(rememberedMode)
  const hasStarted = useRef(false)

  useLayoutEffect(() => {
    // Back from a client, the mode that was chosen meanwhile stays.
    if (hasStarted.current) return
    hasStarted.current = true
    setMode(startMode)
    writeStored(modeDayKey, localDateKey())
  }, [startMode, setMode])

  useEffect(() => writeStored(modeKey, mode), [mode])
}

export function useHiddenOwnEntries() {
  const [areHidden, setHidden] = useState(() => readStored(hidePrivateKey) === '1')
  useEffect(() => writeStored(hidePrivateKey, areHidden ? '1' : '0'), [areHidden])
  return [areHidden, setHidden] as const
}
