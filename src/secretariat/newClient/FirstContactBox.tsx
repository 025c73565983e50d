import type { GlobalEvent } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import type { Absence } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import { translateStoredValue } from '@/core/texts/text'
import { collide } from '@/core/time/takenTime'
import { defaultStartTime } from '@/leads/meetings/calendarEntries'
import { Banner } from '@/ui/Banner'
import { Checkbox } from '@/ui/Checkbox'
import { DateInput } from '@/ui/DateInput'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { TimeInput } from '@/ui/TimeInput'
import { useText } from '@/ui/useText'
import { findAbsenceOn, personDayAgenda } from '../agendas'
import { DayAgenda } from '../DayAgenda'

interface Contact {
  date: string
  time: string
  topic: string
}

interface Props {
  /** Why he cannot be booked then. */
  refusal: string | null
  boss: Pick<Delegation, 'bossEmail' | 'bossName'>
  contact: Contact
  onChange: (changes: Partial<Contact>) => void
  isBooked: boolean
  onBook: (isBooked: boolean) => void
  leads: readonly Lead[]
  globalEvents: readonly (GlobalEvent & { id: string })[]
  absences?: readonly Absence[]
}

/** The first contact goes straight into the adviser's calendar, so his day stands beside it. */
export function FirstContactBox({ isBooked, onBook, ...box }: Props) {
  const { t } = useText('sek.NewClientModal')
  const { boss, contact, onChange } = box
  const topics = [
    { value: 'Telefon', label: t('telefon') },
    { value: 'Spotkanie osobiste', label: t('spotkanieOsobiste') },
    { value: 'Spotkanie online', label: t('spotkanieOnline') },
    { value: 'Przygotowanie oferty', label: t('przygotowanieOferty') },
  ]

  return (
    <div className="flex flex-col gap-3 rounded-md bg-fill p-3">
      <Checkbox label={t('odRazuWpiszPierwszyKontaktDo')} checked={isBooked} onChange={onBook} />
      {isBooked && (
        <>
          <FormGrid columns={3}>
            <DateInput value={contact.date} onChange={(date) => onChange({ date })} />
            <TimeInput value={contact.time} onChange={(time) => onChange({ time })} />
            <Select options={topics} value={contact.topic} onChange={(topic) => onChange({ topic })} />
          </FormGrid>
          <p className="caption">
            {t('terminTrafiDoKalendarza')} {boss.bossName || boss.bossEmail}
          </p>
          <DayAtBoss {...box} />
        </>
      )}
    </div>
  )
}

function DayAtBoss({
  boss,
  refusal,
  contact: { date, time },
  leads,
  globalEvents,
  absences = [],
}: Omit<Props, 'isBooked' | 'onBook'>) {
  const { t } = useText('sek.NewClientModal')
  const { t: say } = useText()
  const name = boss.bossName || boss.bossEmail
  const entries = personDayAgenda(leads, globalEvents, boss.bossEmail, date)
  const absence = date ? findAbsenceOn(absences, boss.bossEmail, date) : null
  const planned = { date, time: time || defaultStartTime }
  const isTaken = !absence && entries.some(({ meeting }) => collide(meeting, planned))
  if (!date) return null

  return (
    <>
      {absence && (
        <Banner
          tone="warning"
          title={t('nieobecny', {
            data: date,
            kto: name,
            rodzaj: translateStoredValue(absence.kind, { male: true }),
            do: absence.to,
          })}
        >
          {t('nieUmawiajNaTenDzienKlientowi')}
          {absence.substituteName && t('wPilnejSprawiePomoze', { substituteName: absence.substituteName })}
          {`, ${t('proponujeTerminPo')} ${absence.to}${say('common.quoteEnd')}.`}
        </Banner>
      )}
      {refusal && <Banner tone="danger">{refusal}</Banner>}
      {isTaken && (
        <Banner tone="danger">
          {name} {t('maJuzCosZapisaneNa')} {planned.time} {t('tegoDniaWybierzInnaGodzineAlbo')}
        </Banner>
      )}
      {entries.length > 0 && (
        <DayAgenda title={t('grafikNa', { kto: name, data: date })} entries={entries} planned={planned} />
      )}
      {entries.length === 0 && !absence && !refusal && (
        <p className="text-sm text-success-text">
          {date} {t('jestUNiegoCalkiemWolny')}
        </p>
      )}
    </>
  )
}
