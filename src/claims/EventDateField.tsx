import { warsawToday } from '@/core/time/today'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { useText } from '@/ui/useText'

interface Props {
  label: string
  value: string
  onChange: (date: string) => void
}

/** When it happened. Whoever stores it refuses a day ahead too, since all deadlines go by it. */
export function EventDateField({ label, value, onChange }: Props) {
  const { t } = useText('szkody')
  const today = warsawToday()
  return (
    <Field label={label} error={value > today && t('zdarzenieZaPozno', { data: today })}>
      <DateInput past value={value} onChange={onChange} />
    </Field>
  )
}
