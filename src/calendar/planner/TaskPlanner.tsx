import { useState } from 'react'
import { formatShortDayLabel } from '@/core/time/formatDates'
import { numberFormat } from '@/core/texts/intlFormats'
import type { PlannedEvent } from '@/core/records/calendar'
import { intlLocale } from '@/core/texts/text'
import { minutesToTime } from '@/core/time/timeOfDay'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { type Diary, proposeTaskSessions, taskEntries, type TaskProposal } from './smartPlanner'

export type TaskForm = Record<'name' | 'totalHours' | 'maxSessionHours' | 'deadline', string>

interface Props {
  form: TaskForm
  diary: Diary
  onChange: (form: TaskForm) => void
  onAccept: (events: PlannedEvent[]) => Promise<void>
}

const hoursFormat = numberFormat({ maximumFractionDigits: 1 })

/** Splits a task into sessions before its deadline. */
export function TaskPlanner({ form, diary, onChange, onAccept }: Props) {
  const { t } = useText('sek.SmartPlannerModal')
  // Missing until asked for; null when the deadline is too early.
  const [proposal, setProposal] = useState<TaskProposal | null>()
  const { name, totalHours, maxSessionHours, deadline } = form
  const hasSessions = !!proposal?.sessions.length

  function changeWish(changes: Partial<TaskForm>) {
    onChange({ ...form, ...changes })
    setProposal(undefined)
  }

  function propose() {
    const wish = { totalHours: Number(totalHours), maxSessionHours: Number(maxSessionHours), deadline }
    setProposal(proposeTaskSessions(diary, wish))
  }

  return (
    <div className="space-y-4">
      <PoleTekstowe
        etykieta={t('nazwaZadania')}
        podpowiedz={t('npSzkolenieOwu')}
        tryb="krotkie"
        max={150}
        value={name}
        onChange={(typed) => onChange({ ...form, name: typed })}
      />
      <FormGrid columns={3}>
        <Field label={t('ileGodzinLacznie')}>
          <TextInput
            type="number"
            min={1}
            step={0.5}
            value={totalHours}
            onChange={(hours) => changeWish({ totalHours: hours })}
          />
        </Field>
        <Field label={t('maksSesjaH')}>
          <TextInput
            type="number"
            min={0.5}
            step={0.5}
            value={maxSessionHours}
            onChange={(hours) => changeWish({ maxSessionHours: hours })}
          />
        </Field>
        <Field label={t('terminDeadline')}>
          <DateInput value={deadline} onChange={(day) => changeWish({ deadline: day })} />
        </Field>
      </FormGrid>
      <Button
        block
        size="lg"
        variant={hasSessions ? 'secondary' : 'primary'}
        disabled={!name.trim() || !totalHours || !deadline}
        onClick={propose}
      >
        {t('zaproponujTerminy')}
      </Button>

      {proposal === null && <Banner tone="danger">{t('terminWPrzyszlosci')}</Banner>}
      {proposal && <Proposal {...proposal} />}
      {hasSessions && (
        <Button
          block
          size="lg"
          variant="primary"
          disabled={!name.trim()}
          onClick={() => onAccept(taskEntries(name, proposal.sessions))}
        >
          {t('wstawDoKalendarza')}
        </Button>
      )}
    </div>
  )
}

function Proposal({ sessions, shortfallMinutes }: TaskProposal) {
  const { t } = useText('sek.SmartPlannerModal')
  return (
    <section aria-live="polite" className="space-y-2">
      <h3 className="font-semibold">{t('propozycjaTerminow')}</h3>
      {sessions.length === 0 && <p className="text-muted">{t('nieZnalezionoZadnychWolnychOkienDo')}</p>}
      <ul className="num divide-y text-sm">
        {sessions.map(({ date, start, end }) => (
          <li key={`${date} ${start}`} className="flex justify-between py-2">
            <span>{formatShortDayLabel(date)}</span>
            <span className="font-medium">{`${minutesToTime(start)} – ${minutesToTime(end)}`}</span>
          </li>
        ))}
      </ul>
      {shortfallMinutes > 0 && (
        <Banner tone="warning">
          {t('nieZmieszczonoH', { h: hoursFormat(intlLocale()).format(shortfallMinutes / 60) })}
        </Banner>
      )}
    </section>
  )
}
