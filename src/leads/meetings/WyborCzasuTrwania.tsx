import { addMinutesToTime, formatDurationPl, parseTimeToMinutes, timeSpanMinutes } from '@/core/time/timeOfDay'
import { Chip } from '@/ui/Chip'
import { useText } from '@/ui/useText'

interface Props {
  time: string
  endTime: string | undefined
  onPick: (endTime: string) => void
  presety?: readonly number[]
}

const usualLengths = [15, 30, 60]

/** One tap sets the end of a meeting from its start. */
export function WyborCzasuTrwania({ time, endTime, onPick, presety = usualLengths }: Props) {
  const { t } = useText('czasTrwania')
  const length = timeSpanMinutes(time, endTime)

  return (
    <div role="group" aria-label={t('etykieta')} className="flex flex-wrap items-center gap-2">
      <span className="caption">{t('etykieta')}</span>
      {presety.map((minutes) => (
        <Chip
          key={minutes}
          pressed={minutes === length}
          disabled={parseTimeToMinutes(time) === null}
          onClick={() => onPick(addMinutesToTime(time, minutes))}
        >
          {formatDurationPl(minutes)}
        </Chip>
      ))}
      {length && !presety.includes(length) && (
        <span className="num text-sm font-medium">{formatDurationPl(length)}</span>
      )}
    </div>
  )
}
