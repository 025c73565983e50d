import { useState } from 'react'

/** The day, or the first one of a period, that a screen shows. Where it stands on today's, it goes on to the next one's. */
export function useShownDay(today: string): [string, (day: string) => void] {
  const [chosen, setChosen] = useState<string | null>(null)
  return [chosen ?? today, (day) => setChosen(day === today ? null : day)]
}
