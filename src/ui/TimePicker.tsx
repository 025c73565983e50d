import { minutesToTime, timeToMinutes } from '@/core/time/timeOfDay'
import { classes } from './classes'
import { useText } from './useText'

interface Props {
  /** `HH:mm`, or empty. */
  value: string
  /** `isDone` once the minutes are picked, which come after the hour. */
  onChange: (time: string, isDone: boolean) => void
}

const hours = Array.from({ length: 24 }, (_, hour) => hour)
const quarters = [0, 15, 30, 45]
const startOfWork = 8

/** The hours of a day and their quarters. */
export function TimePicker({ value, onChange }: Props) {
  const { t } = useText('kit')
  const minutes = timeToMinutes(value)
  const [hour, minute] = [Math.floor(minutes / 60), minutes % 60]

  const choice = (text: string, isChosen: boolean, onPick: () => void) => (
    <button
      key={text}
      type="button"
      aria-pressed={isChosen}
      onClick={onPick}
      className={classes(
        'num h-8 w-9 rounded-md text-sm outline-offset-0 touch:size-11 touch:text-base',
        isChosen ? 'bg-accent font-semibold text-on-accent' : 'hover:bg-fill-strong',
      )}
    >
      {text}
    </button>
  )

  return (
    <div className="w-fit select-none">
      <div role="group" aria-label={t('time')} className="grid grid-cols-6">
        {hours.map((each) =>
          choice(minutesToTime(each * 60).slice(0, 2), Boolean(value) && each === hour, () =>
            onChange(minutesToTime(each * 60 + (value ? minute : 0)), false),
          ),
        )}
      </div>
      <div role="group" aria-label={t('minutes')} className="mt-1 flex justify-around border-t pt-1">
        {quarters.map((each) =>
          choice(minutesToTime(each).slice(2), Boolean(value) && each === minute, () =>
            onChange(minutesToTime((value ? hour : startOfWork) * 60 + each), true),
          ),
        )}
      </div>
    </div>
  )
}
