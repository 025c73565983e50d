import { zmianaProcentowa } from '@/core/amounts/formatAmounts'
import { classes } from '@/ui/classes'

/** A change against the month before, in the colour of what it means. */
export function ChangeText({ value }: { value: number | null }) {
  const tone = value === null ? 'text-muted' : value >= 0 ? 'text-success-text' : 'text-danger-text'
  return <span className={classes('num', tone)}>{zmianaProcentowa(value)}</span>
}
