import { isReportedEarly } from '@/core/claims/claimDeadlines'
import { warsawToday } from '@/core/time/today'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { useText } from '@/ui/useText'

interface Props {
  eventDate: string
  hint?: string
  value: string
  onChange: (date: string) => void
}

/** When the insurer was told. Whoever stores it asks `isImpossibleReport` too. */
export function ReportDateField({ eventDate, hint, value, onChange }: Props) {
  const { t } = useText('szkody')
  const isEarly = isReportedEarly({ dataZdarzenia: eventDate, dataZgloszeniaTU: value })
  const errorKey = isEarly ? 'zgloszoneZaWczesnie' : value > warsawToday() && 'sprawa.niemozliwyDzien'
  return (
    <Field label={t('dataZgloszenia')} hint={hint} error={errorKey && t(errorKey, { data: eventDate })}>
      <DateInput past value={value} onChange={onChange} />
    </Field>
  )
}
