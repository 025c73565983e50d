// The two halves of the quick calendar window: when, and what.
import { toLowerTrimmed } from '@/core/contact/emails'
import type { Coworker, SessionUser } from '@/core/records/user'
import { peopleToChoose } from '@/core/people/people'
import { isRealOfficeId } from '@/core/people/roles'
import { Checkbox } from '@/ui/Checkbox'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { FormGrid } from '@/ui/FormGrid'
import { Segments } from '@/ui/Segments'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'
import { DayAndHours, FieldGroup } from './AppointmentFields'
import { type Invitable, konfliktyBlokadWTerminie } from './calendarConflicts'
import type { QuickCalendarForm } from '../emptyForms'
import { WyborUczestnikow } from './WyborUczestnikow'

interface FormProps {
  form: QuickCalendarForm
  onChange: (changes: Partial<QuickCalendarForm>) => void
}

interface WhenProps extends FormProps {
  isMultiDay: boolean
  onMultiDay: (isMultiDay: boolean) => void
  errors: Partial<Record<'date' | 'endDate' | 'time', string | false>>
}

export function WhenFields({ form, onChange, isMultiDay, onMultiDay, errors }: WhenProps) {
  const { t } = useText()
  const day = (
    <Field
      label={isMultiDay ? t('sek.OknoSzybkiegoKalendarza.odDnia') : t('app.calendarDate')}
      required
      error={errors.date}
    >
      <DateInput value={form.date} onChange={(date) => onChange({ date })} />
    </Field>
  )

  return (
    <FieldGroup
      title={t('app.calendarWhen')}
      action={
        form.type === 'global' && (
          <Switch label={t('sek.OknoSzybkiegoKalendarza.wielodniowe')} checked={isMultiDay} onChange={onMultiDay} />
        )
      }
    >
      {isMultiDay ? (
        <FormGrid>
          {day}
          <Field label={t('sek.OknoSzybkiegoKalendarza.doDnia')} required error={errors.endDate}>
            <DateInput value={form.endDate} min={form.date} onChange={(endDate) => onChange({ endDate })} />
          </Field>
        </FormGrid>
      ) : (
        <DayAndHours
          day={day}
          labels={{ from: t('app.calendarFrom'), to: t('app.calendarTo') }}
          required
          error={errors.time}
          form={form}
          onChange={onChange}
        />
      )}
    </FieldGroup>
  )
}

export interface Team {
  user: Pick<SessionUser, 'uid' | 'email' | 'orgId' | 'strukturaId'>
  allUsersDisplayList: readonly Pick<Coworker, 'email' | 'name' | 'role' | 'orgId' | 'isBlocked'>[]
  /** The profiles whose blocks are known. */
  crmUsers: readonly Invitable[]
  hasAssistants: boolean
}

/** What only an entry without a client has. */
export function GeneralEntryFields({ form, onChange, team, owner }: FormProps & { team: Team; owner: string }) {
  const { t } = useText()
  const { user, allUsersDisplayList, crmUsers, hasAssistants } = team
  const blockOf = (email: string) =>
    konfliktyBlokadWTerminie(crmUsers, { ...form, participants: [email] }, [form]).at(0)?.blokada

  const isInvited = ({ email }: { email: string }) => form.participants?.includes(toLowerTrimmed(email))

  return (
    <>
      {hasAssistants && (
        <Checkbox
          className="w-full"
          label={t('secretariat.hideTaskLabel')}
          hint={t('secretariat.hideTaskHint')}
          checked={form.hideFromSecretariat}
          onChange={(hideFromSecretariat) => onChange({ hideFromSecretariat })}
        />
      )}
      <Segments
        block
        label={t('sek.OknoSzybkiegoKalendarza.rodzajWpisu')}
        options={[
          { value: 'ogolne', label: t('sek.OknoSzybkiegoKalendarza.ogolne') },
          { value: 'sluzbowe', label: t('sek.OknoSzybkiegoKalendarza.sluzbowe') },
        ]}
        value={form.rodzaj ?? 'ogolne'}
        onChange={(rodzaj) => onChange({ rodzaj })}
      />
      {isRealOfficeId(user.orgId) && (
        <WyborUczestnikow
          user={user}
          owner={owner}
          zespolBiura={peopleToChoose(allUsersDisplayList, isInvited).filter(({ orgId }) => orgId === user.orgId)}
          wybrani={form.participants ?? []}
          onZmiana={(participants) => onChange({ participants })}
          blokadaOsoby={blockOf}
        />
      )}
    </>
  )
}
