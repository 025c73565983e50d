import { useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { namesAmong, nazwaLubEmail } from '@/core/people/people'
import type { OfficeGoal } from '@/core/records/office'
import { goalPeriodRange } from '@/core/time/periods'
import { db } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import { createOfficeGoal, officeGoalMetrics, officeGoalPeriods } from '@/secretariat/officeGoals'
import { reportFailure } from '@/secretariat/reportFailure'
import { setAiToast } from '@/ui/aiToast'
import { DateInput } from '@/ui/DateInput'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'

export interface GoalPerson {
  uid: string | null
  email: string
  name: string
}

interface Props {
  user: OfficePerson
  orgId: string
  /** For whom he may set goals, beside himself. */
  others: readonly GoalPerson[]
  onClose: () => void
}

export function GoalForm({ user, orgId, others, onClose }: Props) {
  const { t } = useText('sek.WorkPlanPanel')
  const [form, setForm] = useState(() => ({
    personEmail: '',
    metric: 'calls' as OfficeGoal['metric'],
    target: '50',
    period: 'week' as OfficeGoal['period'],
    ...goalPeriodRange('week'),
    note: '',
  }))
  const change = (changes: Partial<typeof form>) => setForm((old) => ({ ...old, ...changes }))

  const nameOf = namesAmong(others)

  async function save() {
    const person = others.find(({ email }) => toLowerTrimmed(email) === toLowerTrimmed(form.personEmail)) ?? {
      uid: user.uid,
      email: user.email,
      name: nazwaLubEmail(user),
    }
    try {
      await createOfficeGoal(db, {
        ...form,
        orgId,
        personEmail: person.email,
        personName: person.name,
        personUid: person.uid,
        actorEmail: user.email,
        actorName: nazwaLubEmail(user),
      })
    } catch (error) {
      return reportFailure('[Plan pracy]', error)
    }
    setAiToast({ type: 'success', message: t('celDopisanyDoPlanu') })
    onClose()
  }

  return (
    <Dialog title={t('nowyCel')} onClose={onClose} onSubmit={save} submitLabel={t('zapiszCel')}>
      <Field label={t('czyjToCel')} hint={others.length === 0 && t('celeInnymOsobomWyznaczaIchPrzelozony')}>
        <Select
          disabled={others.length === 0}
          options={[
            { value: '', label: t('moj') },
            ...others.map((person) => ({ value: person.email, label: nameOf(person) })),
          ]}
          value={form.personEmail}
          onChange={(personEmail) => change({ personEmail })}
        />
      </Field>
      <FormGrid>
        <Field label={t('coLiczymy')} hint={officeGoalMetrics.find(({ id }) => id === form.metric)?.hint()}>
          <Select
            options={officeGoalMetrics.map(({ id, label }) => ({ value: id, label: label() }))}
            value={form.metric}
            onChange={(metric) => change({ metric })}
          />
        </Field>
        <Field label={t('ile')}>
          <TextInput type="number" min={1} value={form.target} onChange={(target) => change({ target })} />
        </Field>
        <Field label={t('okres')} full>
          <Select
            options={officeGoalPeriods.map(({ id, label }) => ({ value: id, label: label() }))}
            value={form.period}
            onChange={(period) => change({ period, ...(period !== 'custom' && goalPeriodRange(period)) })}
          />
        </Field>
        <Field label={t('od')}>
          <DateInput value={form.from} onChange={(from) => change({ from })} />
        </Field>
        <Field label={t('do')}>
          <DateInput value={form.to} onChange={(to) => change({ to })} />
        </Field>
      </FormGrid>
      <PoleTekstowe
        etykieta={t('poCoToRobimyOpcjonalnie')}
        podpowiedz={t('npOdswiezenieKontaktuZBazaSprzed')}
        value={form.note}
        onChange={(note) => change({ note })}
      />
    </Dialog>
  )
}
