// The fields that the quick calendar window and the meeting window share.
import { Check } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Appointment } from '@/core/records/calendar'
import { shiftEndTime } from '@/core/time/timeOfDay'
import { Chip } from '@/ui/Chip'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Select } from '@/ui/Select'
import { TimeInput } from '@/ui/TimeInput'
import { useText } from '@/ui/useText'
import { extraReminders, itemColors, mainReminders, reminderOptions } from './calendarChoices'
import { WyborCzasuTrwania } from './WyborCzasuTrwania'

export function FieldGroup({ title, action, children }: { title: string; action?: ReactNode; children: ReactNode }) {
  return (
    <section aria-label={title} className="space-y-3">
      <div className="flex items-center justify-between gap-3">
        <h3 className="font-semibold">{title}</h3>
        {action}
      </div>
      {children}
    </section>
  )
}

interface Hours {
  time: string
  endTime?: string
}

interface HoursProps {
  /** The field of the day, which shares their row. */
  day: ReactNode
  form: Hours
  onChange: (changes: Partial<Hours>) => void
  labels: { from: string; to: string }
  required?: boolean
  error?: string | false
}

export function DayAndHours({ day, form, onChange, labels, required, error }: HoursProps) {
  const { time, endTime } = form
  const setEnd = (end: string) => onChange({ endTime: end })

  return (
    <>
      <div className="grid grid-cols-[repeat(auto-fit,minmax(max(7.5rem,40%),1fr))] gap-4 narrow:*:first:col-span-full md:grid-cols-[3fr_2fr_2fr]">
        {day}
        <Field label={labels.from} required={required} error={error}>
          <TimeInput
            value={time}
            onChange={(start) => onChange({ time: start, endTime: shiftEndTime(time, start, endTime) })}
          />
        </Field>
        <Field label={labels.to}>
          <TimeInput value={endTime} onChange={setEnd} />
        </Field>
      </div>
      <WyborCzasuTrwania time={time} endTime={endTime} onPick={setEnd} />
    </>
  )
}

type Reminders = Pick<Appointment, 'reminderMinutes' | 'reminderMinutes2' | 'reminderNote2'>

interface ReminderProps {
  form: Reminders
  onChange: (changes: Reminders) => void
  labels: { main: string; extra: string; note: string }
}

export function ReminderFields({ form, onChange, labels }: ReminderProps) {
  const { t } = useText()
  const main = form.reminderMinutes ?? 0
  const extra = Math.max(form.reminderMinutes2 ?? 0, 0)

  return (
    <FormGrid>
      <Field label={labels.main}>
        <Select
          options={reminderOptions(mainReminders, main, t)}
          value={main}
          onChange={(reminderMinutes) => onChange({ reminderMinutes })}
        />
      </Field>
      <Field label={labels.extra}>
        <Select
          options={reminderOptions(extraReminders, extra, t)}
          value={extra}
          onChange={(reminderMinutes2) => onChange({ reminderMinutes2 })}
        />
      </Field>
      {extra > 0 && (
        <PoleTekstowe
          full
          tryb="krotkie"
          max={200}
          podpowiedz={labels.note}
          value={form.reminderNote2}
          onChange={(reminderNote2) => onChange({ reminderNote2 })}
        />
      )}
    </FormGrid>
  )
}

interface ColorProps {
  label: string
  /** Without one the calendar chooses. */
  value: string | null | undefined
  onChange: (color: string | null) => void
}

export function ColorChoice({ label, value, onChange }: ColorProps) {
  const { t } = useText()

  return (
    <Field label={label}>
      <div role="group" aria-label={label} className="flex flex-wrap items-center gap-2">
        <Chip pressed={!value} onClick={() => onChange(null)}>
          {t('app.calendarColorAuto')}
        </Chip>
        {itemColors.map(({ color, nameKey }) => (
          <button
            key={color}
            type="button"
            title={t(nameKey)}
            aria-label={t(nameKey)}
            aria-pressed={color === value}
            onClick={() => onChange(color)}
            style={{ background: color }}
            className="grid size-6 place-items-center rounded-full text-white ring-line-strong touch:size-9 dark:ring"
          >
            {color === value && <Check size={14} strokeWidth={3} />}
          </button>
        ))}
      </div>
    </Field>
  )
}
