import { Clock } from 'lucide-react'
import type { KeyboardEvent } from 'react'
import { minutesToTime, timeToMinutes } from '@/core/time/timeOfDay'
import { classes } from './classes'
import { TextInput, type TextInputProps } from './TextInput'
import { readTypedTime } from './typedDates'
import { useText } from './useText'
import { useTypedValue } from './useTypedValue'

const stepMinutes = 15
const minutesOfDay = 24 * 60

interface Props extends Omit<TextInputProps, 'value' | 'onChange' | 'onBlur' | 'onKeyDown'> {
  /** `HH:mm`, or empty. */
  value: string | null | undefined
  onChange: (time: string) => void
}

/** "930" is 09:30. The arrow keys go to the next quarter of an hour. */
export function TimeInput({ value, onChange, invalid, className, ...input }: Props) {
  const { t } = useText('kit')
  const typed = useTypedValue({ value: value ?? '', onChange, write: (time) => time, read: readTypedTime })

  function handleKey(event: KeyboardEvent) {
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return typed.input.onKeyDown(event)
    event.preventDefault()
    const steps = timeToMinutes(readTypedTime(typed.input.value) ?? '09:00') / stepMinutes
    const next = event.key === 'ArrowUp' ? Math.floor(steps) + 1 : Math.ceil(steps) - 1
    typed.pick(minutesToTime((next * stepMinutes + minutesOfDay) % minutesOfDay))
  }

  return (
    <TextInput
      icon={Clock}
      inputMode="numeric"
      placeholder={t('timePattern')}
      {...input}
      {...typed.input}
      onFocus={(event) => event.target.select()}
      onKeyDown={handleKey}
      invalid={invalid || typed.refused}
      className={classes('num', className)}
    />
  )
}
