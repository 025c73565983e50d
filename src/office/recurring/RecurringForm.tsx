/*
 * Shows a dialog in which the user describes a task that comes back, and writes it to the database
 * as a recurring template. One state object holds all the entries, each field merges its own
 * change into it, and nothing is stored until the dialog is submitted. Saving checks the title,
 * fills in the people and turns the typed numbers into real ones.
 */
import { useState } from 'react'
import { nazwaLubEmail } from '@/core/people/people'
import { measure } from '@/core/amounts/readAmounts'
import type { RecurringTaskTemplate } from '@/core/records/office'
import type { Delegation, OfficeTaskPriority } from '@/core/records/secretariat'
import { weekdayName } from '@/core/time/formatDates'
import { db } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import { createRecurringTemplate, recurrencePatterns } from '@/secretariat/recurringTasks'
import { reportFailure } from '@/secretariat/reportFailure'
import { Checkbox } from '@/ui/Checkbox'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'

/**
 * The user is recorded as the boss of the template. An empty list of assistants leaves just the
 * choice of nobody in particular. `onClose` also runs after a successful save.
 */
interface Props {
  user: OfficePerson
  orgId: string
  assistants: readonly Delegation[]
  onClose: () => void
}

/**
 * Numbers as the template keeps them; `weekdayName` gives the label, and the form starts on 1.
 */
const weekdays = [0, 1, 2, 3, 4, 5, 6]

export function RecurringForm({ user, orgId, assistants, onClose }: Props) {
  const { t } = useText('sek.RecurringPanel')
  // `dayOfMonth` and `leadDays` stay text while they are typed, so a field may be empty for a
  // moment; `save` makes numbers of them. An empty `assistantUid` means anyone in the secretariat.
  const [form, setForm] = useState({
    title: '',
    details: '',
    assistantUid: '',
    priority: 'normal' as OfficeTaskPriority,
    active: true,
    pattern: 'weekly' as RecurringTaskTemplate['pattern'],
    weekday: 1,
    dayOfMonth: '1',
    leadDays: '0',
  })
  const [error, setError] = useState('')
  // Merges into the latest state, not the one of this render, so two changes in a row don't
  // overwrite each other.
  const change = (changes: Partial<typeof form>) => setForm((old) => ({ ...old, ...changes }))

  async function save() {
    // A title of spaces alone counts as empty. The same call clears the message left by an earlier
    // attempt.
    setError(form.title.trim() ? '' : t('napiszCoMaSiePowtarzac'))
    if (!form.title.trim()) return
    // With nobody chosen nothing matches, and the three assistant fields below become undefined.
    const assistant = assistants.find(({ assistantUid }) => assistantUid === form.assistantUid)
    try {
      // The spread comes first so that the fields after it win: the assistant found over the
      // form's own uid, numbers over text. Recurrence fields that are hidden go along too, so a
      // monthly template still carries `weekday: 1` if nobody changed it.
      await createRecurringTemplate(db, {
        ...form,
        orgId,
        bossUid: user.uid,
        bossEmail: user.email,
        bossName: nazwaLubEmail(user),
        assistantUid: assistant?.assistantUid,
        assistantEmail: assistant?.assistantEmail,
        assistantName: assistant?.assistantName,
        dayOfMonth: measure(form.dayOfMonth, 1, 1, 31),
        leadDays: measure(form.leadDays, 0, 0, 30),
      })
      // Reached only when the write went through; after a failure the dialog stays open with all
      // that was typed.
      onClose()
    } catch (failure) {
      reportFailure('[Rytm]', failure, t('nieUdaloSieZapisac'))
    }
  }

  return (
    <Dialog title={t('coMaSiePowtarzac')} onClose={onClose} onSubmit={save} submitLabel={t('zapisz')}>
      <PoleTekstowe
        etykieta={t('coZrobic')}
        podpowiedz={t('npPrzygotujZestawienieTygodniowe')}
        error={error}
        value={form.title}
        onChange={(title) => change({ title })}
      />
      <PoleTekstowe
        etykieta={t('szczegolyOpcjonalnie')}
        wiersze={2}
        value={form.details}
        onChange={(details) => change({ details })}
      />
      <FormGrid>
        <Field label={t('komu')}>
          <Select
            options={[
              { value: '', label: t('ktokolwiekZSekretariatu') },
              ...assistants.map(({ assistantUid, assistantName, assistantEmail }) => ({
                value: assistantUid,
                label: assistantName || assistantEmail,
              })),
            ]}
            value={form.assistantUid}
            onChange={(assistantUid) => change({ assistantUid })}
          />
        </Field>
        <Field label={t('jakPilne')}>
          <Select
            options={[
              { value: 'normal', label: t('zwykle') },
              { value: 'urgent', label: t('pilne') },
              { value: 'low', label: t('gdyBedzieCzas') },
            ]}
            value={form.priority}
            onChange={(priority) => change({ priority })}
          />
        </Field>
      </FormGrid>
      <Checkbox
        label={t('powtarzajAutomatycznie')}
        hint={form.active ? undefined : t('bezTegoZostajeSzablonZleciszGo')}
        checked={form.active}
        onChange={(active) => change({ active })}
      />
      {form.active && (
        <FormGrid>
          <Field label={t('jakCzesto')}>
            <Select
              options={recurrencePatterns.map(({ id, label }) => ({ value: id, label: label() }))}
              value={form.pattern}
              onChange={(pattern) => change({ pattern })}
            />
          </Field>
          {form.pattern === 'weekly' && (
            <Field label={t('dzienTygodnia')}>
              <Select
                options={weekdays.map((value) => ({ value, label: weekdayName(value) }))}
                value={form.weekday}
                onChange={(weekday) => change({ weekday })}
              />
            </Field>
          )}
          {form.pattern === 'monthly' && (
            <Field label={t('dzienMiesiaca')}>
              <TextInput
                type="number"
                min={1}
                max={28}
                value={form.dayOfMonth}
                onChange={(dayOfMonth) => change({ dayOfMonth })}
              />
            </Field>
          )}
        </FormGrid>
      )}
      <Field label={t('terminWykonaniaIleDniOdWystawienia')} hint={t('n0NaTenSamDzienPrzy')}>
        <TextInput type="number" min={0} max={30} value={form.leadDays} onChange={(leadDays) => change({ leadDays })} />
      </Field>
    </Dialog>
  )
}
