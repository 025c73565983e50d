import { useState } from 'react'
import { meetingTypeLabel, meetingTypes } from '@/core/leads/leadVocabulary'
import { appointmentLimits } from '@/core/limits/textLimits'
import { localDateKey } from '@/core/time/today'
import { Banner } from '@/ui/Banner'
import { DateInput } from '@/ui/DateInput'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { GlownyMikrofon, type PoleMikrofonu } from '@/ui/dictation/GlownyMikrofon'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Select } from '@/ui/Select'
import { useDraft } from '@/ui/useDraft'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { ColorChoice, DayAndHours, FieldGroup, ReminderFields } from './AppointmentFields'
import type { MeetingForm } from '../emptyForms'
import { takenLabel, type TakenTerm } from './takenTerms'

interface Props {
  /** What the form starts with. */
  newMeeting: MeetingForm
  /** Empty for a task of one's own. */
  leadId: string
  subtitle?: string
  /** A client's meetings are changed by the server alone; an entry of one's own can wait on the device. */
  needsConnection?: boolean
  /** What takes the owner's time already. */
  clashWith: (form: MeetingForm) => TakenTerm | undefined
  onSave: (form: MeetingForm) => Promise<unknown>
  onClose: () => void
}

const spokenFields: readonly PoleMikrofonu[] = [
  { klucz: 'date', opis: 'data spotkania', typ: 'data' },
  { klucz: 'time', opis: 'godzina początku', typ: 'godzina' },
  { klucz: 'endTime', opis: 'godzina końca', typ: 'godzina' },
  { klucz: 'notes', opis: 'dodatkowe informacje', typ: 'tekst' },
]

/** Plans the next contact with a lead. */
export function MeetingModal(props: Props) {
  const { newMeeting, leadId, subtitle, needsConnection, clashWith, onSave, onClose } = props
  const { t } = useText()
  const [form, setForm, draft] = useDraft('meeting', leadId, newMeeting)
  const [wasSent, setWasSent] = useState(false)
  // It is in the calendar before the server has answered, and would clash with itself.
  const [savedForm, setSavedForm] = useState<MeetingForm>()
  const today = localDateKey(useNow())
  const change = (changes: Partial<MeetingForm>) => setForm((old) => ({ ...old, ...changes }))

  const lacksDay = form.date < today
  const taken = form === savedForm ? undefined : clashWith(form)
  const topics = meetingTypes.map((topic) => ({ value: topic as string, label: meetingTypeLabel(topic, t) }))
  // Other screens open the window with another stored name for one of these kinds.
  const shownTopic = topics.find(({ label }) => label === meetingTypeLabel(form.topic, t))?.value

  function save() {
    setWasSent(true)
    if (lacksDay) return
    setSavedForm(form)
    return onSave(form)
  }

  return (
    <Dialog
      title={t('lead.meetingModalTitle')}
      subtitle={subtitle}
      draft={draft}
      needsConnection={needsConnection}
      onClose={onClose}
      onSubmit={save}
      submitLabel={t('lead.meetingAddButton')}
    >
      {taken && (
        <Banner tone="warning" title={t('lead.meetingConflict')}>
          {takenLabel(taken)}
        </Banner>
      )}
      <GlownyMikrofon
        kontekst="umawianie spotkania z klientem (data, godzina, uwagi)"
        pola={spokenFields}
        wartosci={form}
        nadpisz={['date', 'time', 'endTime']}
        onWynik={change}
      />
      <FieldGroup title={t('lead.meetingWhen')}>
        <DayAndHours
          day={
            <Field
              label={t('lead.meetingPickDate')}
              required
              error={wasSent && lacksDay && t('sek.MeetingModal.wybierzDzien')}
            >
              <DateInput value={form.date} min={today} onChange={(date) => change({ date })} />
            </Field>
          }
          labels={{ from: t('lead.meetingFrom'), to: t('lead.meetingTo') }}
          form={form}
          onChange={change}
        />
      </FieldGroup>
      <FieldGroup title={t('lead.meetingDetails')}>
        <Field label={t('lead.meetingContactType')}>
          <Select options={topics} value={shownTopic} onChange={(topic) => change({ topic })} />
        </Field>
        <PoleTekstowe
          etykieta={t('lead.meetingExtraInfo')}
          podpowiedz={t('lead.meetingExtraInfoPlaceholder')}
          wiersze={2}
          max={1000}
          longest={appointmentLimits.text}
          value={form.notes}
          onChange={(notes) => change({ notes })}
        />
      </FieldGroup>
      {form.time && (
        <ReminderFields
          labels={{
            main: t('lead.meetingMainAlert'),
            extra: t('lead.meetingExtraAlert'),
            note: t('lead.meetingReminderNotePlaceholder'),
          }}
          form={form}
          onChange={change}
        />
      )}
      <ColorChoice label={t('lead.meetingCalendarColor')} value={form.color} onChange={(color) => change({ color })} />
    </Dialog>
  )
}
