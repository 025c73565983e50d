import { X } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { personLabel } from '@/core/people/people'
import type { GlobalEvent } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import type { Absence, InboundContact } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import { translateStoredValue } from '@/core/texts/text'
import { warsawDateInDays } from '@/core/time/today'
import { collide } from '@/core/time/takenTime'
import { type Invitable, refusedBooking } from '@/leads/meetings/calendarConflicts'
import { defaultStartTime } from '@/leads/meetings/calendarEntries'
import { db } from '@/platform/database'
import { findAbsenceOn, personDayAgenda } from '@/secretariat/agendas'
import { DayAgenda } from '@/secretariat/DayAgenda'
import { calendarOwnerOf, scheduleFromInbound } from '@/secretariat/inbound'
import { reportFailure } from '@/secretariat/reportFailure'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { DateInput } from '@/ui/DateInput'
import { IconButton } from '@/ui/IconButton'
import { TimeInput } from '@/ui/TimeInput'
import { useText } from '@/ui/useText'
import { RowForm } from '../RowForm'

export interface BookingSources {
  user: { email: string }
  leads: readonly Lead[]
  globalEvents: readonly Stored<GlobalEvent>[]
  absences: readonly Absence[]
  coworkers: readonly Invitable[]
}

interface Props extends BookingSources {
  contact: Stored<InboundContact>
  /** The adviser whom the contact is for. */
  boss: Delegation | undefined
  onClose: () => void
}

/** A meeting with whoever got in touch. What it shows of the day only advises. */
export function BookingForm({ contact, boss, user, onClose, ...sources }: Props) {
  const { leads, globalEvents, absences, coworkers } = sources
  const { t } = useText('sek.InboundPanel')
  const { t: say } = useText()
  const [date, setDate] = useState(() => warsawDateInDays(1))
  const [time, setTime] = useState(defaultStartTime)
  const planned = { item: contact, boss, client: leads.find(({ id }) => id === contact.leadId) }
  const owner = calendarOwnerOf(planned)
  const ownerName = coworkers.find(({ email }) => toLowerTrimmed(email) === owner)?.name || personLabel(owner)
  const agenda = personDayAgenda(leads, globalEvents, owner, date)
  const absence = findAbsenceOn(absences, owner, date)
  const term = { date, time: time || defaultStartTime }
  const refusal = refusedBooking(coworkers, user.email, owner, term)

  async function book() {
    if (refusal) return setAiToast({ type: 'error', message: refusal })
    try {
      await scheduleFromInbound(db, {
        ...planned,
        ...term,
        topic: 'Telefon',
        actorEmail: user.email,
      })
    } catch (error) {
      return reportFailure('[Przychodzące, umówienie]', error, t('nieUdaloSieWpisacTerminu'))
    }
    setAiToast({ type: 'success', message: t('terminWpisany', term) })
    onClose()
  }

  return (
    <RowForm className="flex-col">
      {!contact.leadId && <p className="text-sm text-danger-text">{t('tenKontaktNieJestJeszczeKlientem')}</p>}
      <div className="flex flex-wrap items-center gap-2">
        <DateInput aria-label={t('dzien')} value={date} onChange={setDate} className="w-44" />
        <TimeInput aria-label={t('godzina')} value={time} onChange={setTime} className="w-28" />
        <Button type="submit" variant="primary" disabled={!contact.leadId} onClick={book}>
          {t('wpiszTermin')}
        </Button>
        <IconButton label={t('anuluj')} icon={X} onClick={onClose} />
      </div>
      {owner && (
        <p className="caption">
          {say('sek.NewClientModal.terminTrafiDoKalendarza')} {ownerName}
        </p>
      )}
      {absence && (
        <Banner tone="warning">
          {t('nieobecny', {
            kto: ownerName,
            rodzaj: translateStoredValue(absence.kind, { male: true }),
            do: absence.to,
          })}
        </Banner>
      )}
      {refusal && <p className="text-sm text-danger-text">{refusal}</p>}
      {!absence && agenda.some(({ meeting }) => collide(meeting, term)) && (
        <p className="text-sm text-danger-text">{t('kolizja', { godzina: term.time })}</p>
      )}
      {!absence && agenda.length > 0 && <DayAgenda title={date} entries={agenda} planned={term} />}
      {owner && !absence && !refusal && agenda.length === 0 && (
        <p className="text-sm text-success-text">
          {date} {t('jestUNiegoWolny')}
        </p>
      )}
    </RowForm>
  )
}
