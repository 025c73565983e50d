import type { GlobalEvent } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { collide } from '@/core/time/takenTime'
import { Banner } from '@/ui/Banner'
import { DateInput } from '@/ui/DateInput'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { TimeInput } from '@/ui/TimeInput'
import { useText } from '@/ui/useText'
import { personDayAgenda } from '../agendas'
import { DayAgenda } from '../DayAgenda'
import type { Fault } from './sendRequest'
import type { RequestForm } from './useRequestForm'

interface Props {
  form: RequestForm
  fault: Fault | null
  leads: readonly Lead[]
  globalEvents: readonly (GlobalEvent & { id: string })[]
}

/** What the adviser reads: a question, a mail to approve, or a question with a new time. */
export function RequestContent({ form, fault, leads, globalEvents }: Props) {
  const { t } = useText('sek.RequestToBossModal')
  const { kind, change, leadEmail } = form
  const errorAt = (field: Fault['field']) => fault?.field === field && translate(fault.textKey)

  if (kind === 'email_approval') {
    return (
      <>
        <PoleTekstowe
          etykieta={t('tematWiadomosci')}
          podpowiedz={t('npPotwierdzenieUstalen')}
          tryb="krotkie"
          value={form.subject}
          onChange={(subject) => change({ subject })}
        />
        <PoleTekstowe
          etykieta={t('trescDoKlienta')}
          podpowiedz={t('napiszTakJakMaToPrzeczytac')}
          wiersze={5}
          max={5000}
          value={form.message}
          onChange={(message) => change({ message })}
          error={errorAt('message')}
        />
        <p className="caption">
          {t('klientZobaczyJakoNadawce')} <b>{form.bossName}</b>
          {t('odpowieProstoNaJegoSkrzynke')}
          {leadEmail && (
            <>
              {' '}
              {t('adres')} <b>{leadEmail}</b>
            </>
          )}
          .
        </p>
      </>
    )
  }

  const examples = { reschedule: t('npKlientProsiOPrzelozeniePasuje'), info: t('npKlientJestNiezadowolonyZCzasu') }
  return (
    <>
      <PoleTekstowe
        etykieta={kind === 'info' ? t('coDoradcaMaWiedziec') : t('oCoPytasz')}
        podpowiedz={kind === 'decision' ? t('npKlientProsiO10Znizki') : examples[kind]}
        wiersze={3}
        value={form.question}
        onChange={(question) => change({ question })}
        error={errorAt('question')}
      />
      {kind === 'reschedule' && (
        <div className="flex flex-col gap-3 rounded-md bg-fill p-3">
          <Field label={t('proponowanyTermin')} error={errorAt('date')}>
            <DateInput value={form.date} onChange={(date) => change({ date })} />
          </Field>
          <TimeInput value={form.time} onChange={(time) => change({ time })} />
          <ProposedDay form={form} leads={leads} globalEvents={globalEvents} />
        </div>
      )}
    </>
  )
}

function ProposedDay({ form: { boss, date, time }, leads, globalEvents }: Omit<Props, 'fault'>) {
  const { t } = useText('sek.RequestToBossModal')
  if (!boss || !date) return null
  // Without an hour the meeting keeps its own.
  const planned = time ? { date, time } : {}
  const entries = personDayAgenda(leads, globalEvents, boss.bossEmail, date)
  if (entries.length === 0) {
    return (
      <p className="text-sm text-success-text">
        {date} {t('maCalkiemWolny')}
      </p>
    )
  }
  return (
    <>
      {entries.some(({ meeting }) => collide(meeting, planned)) && (
        <Banner tone="danger">{t('kolizja', { godzina: time })}</Banner>
      )}
      <DayAgenda title={`${t('jegoGrafikNa')} ${date}`} entries={entries} planned={planned} />
    </>
  )
}
