import { holidayOn } from '@/core/time/holidays'
import { useText } from '@/ui/useText'

/** Nobody should be invited for a public holiday unawares. */
export function HolidayName({ date }: { date: string }) {
  const { language } = useText()
  const name = holidayOn(date, language)
  return name && <span className="text-xs font-medium text-soft">{name}</span>
}
