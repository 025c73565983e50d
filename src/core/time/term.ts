// When something stands: its day and hours are one value. Half of one and half of another make a term that nobody chose.

export const termFields = ['date', 'endDate', 'time', 'endTime'] as const

/** Empty where it has none. */
export type Term = Record<(typeof termFields)[number], string>

export function wholeTermOf({ date, endDate, time, endTime }: Partial<Term>): Term {
  return { date: date ?? '', endDate: endDate ?? '', time: time ?? '', endTime: endTime ?? '' }
}

/** What a change takes the place of, as whoever made it saw it. */
export type Replaced = Partial<Term & { notes: string }>

/** False when somebody else has changed it meanwhile. */
export function standsAs(stored: object, replaced: Replaced | null | undefined): boolean {
  const values = new Map<string, unknown>(Object.entries(stored))
  return Object.entries(replaced ?? {}).every(([name, value]) => (values.get(name) ?? '') === value)
}
