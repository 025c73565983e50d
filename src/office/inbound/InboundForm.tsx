import { leadDisplayName } from '@/core/leads/leadNames'
import { bossNames } from '@/core/people/delegationRules'
import type { Lead } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import { translateStoredValue } from '@/core/texts/text'
import { appointmentLimits } from '@/core/limits/textLimits'
import { inboundChannels } from '@/secretariat/inbound'
import { Button } from '@/ui/Button'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { VoiceField } from '@/ui/dictation/VoiceField'
import { SpeechContext, useSpeechOnPage } from '@/ui/dictation/useSpeechWithin'
import { Field } from '@/ui/Field'
import { focusFirstField } from '@/ui/fieldTies'
import { FormGrid } from '@/ui/FormGrid'
import { Select } from '@/ui/Select'
import { StoredFields } from '@/ui/StoredFields'
import { SuccessNote } from '@/ui/SuccessNote'
import { useBusy } from '@/ui/useBusy'
import { useQuotes, useText } from '@/ui/useText'
import { clientOf, type ContactForm } from './contactForm'

interface Props {
  form: ContactForm
  onChange: (update: (old: ContactForm) => ContactForm) => void
  onDictate: (phrase: string) => void
  bosses: readonly Delegation[]
  leads: readonly Lead[]
  onSave: () => Promise<void>
  onCancel: () => void
}

export function InboundForm({ form, onChange, onDictate, bosses, leads, onSave, onCancel }: Props) {
  const { t } = useText('sek.InboundPanel')
  const quoted = useQuotes()
  const change = (changes: Partial<ContactForm>) => onChange((old) => ({ ...old, ...changes }))
  const client = clientOf(form, leads)
  const nameOf = bossNames(bosses)
  const [isBusy, run] = useBusy()
  const speech = useSpeechOnPage(onSave)

  return (
    <form
      ref={focusFirstField}
      onSubmit={(event) => {
        event.preventDefault()
        void run(speech.save)
      }}
      className="border-t p-4 narrow:p-3"
    >
      <StoredFields isStoring={isBusy && !speech.isSpoken} className="flex flex-col gap-3">
        <div className="flex items-center gap-3 rounded-lg bg-accent-soft p-3">
          <VoiceField title={t('podyktujZgloszenie')} onParse={onDictate} />
          <div className="min-w-0">
            <p className="text-sm text-muted">{quoted(t('przykladZgloszenia'))}</p>
            <SuccessNote text={form.recognised} />
          </div>
        </div>
        <SpeechContext value={speech.hear}>
          <FormGrid>
            <PoleTekstowe
              etykieta={t('ktoSieZglosil')}
              tryb="imie"
              value={form.fromName}
              onChange={(fromName) => change({ fromName, leadId: '' })}
            />
            <PoleTekstowe
              etykieta={t('numerTelefonu')}
              tryb="telefon"
              value={form.fromPhone}
              onChange={(fromPhone) => change({ fromPhone, leadId: '' })}
            />
          </FormGrid>
          {client && (
            <p role="status" className="text-sm text-success-text">
              {t('toNaszKlient')} <b>{leadDisplayName(client)}</b>, {t('zgloszeniePodepnieSiePodJegoKarte')}
            </p>
          )}
          <PoleTekstowe
            etykieta={t('wJakiejSprawie')}
            wiersze={2}
            longest={appointmentLimits.text}
            value={form.topic}
            onChange={(topic) => change({ topic })}
          />
        </SpeechContext>
        <FormGrid>
          <Field label={t('doKogo')}>
            <Select
              options={[
                { value: '', label: t('sprawaOgolnaDoBiura') },
                ...bosses.map((one) => ({ value: one.bossUid, label: `${t('do')} ${nameOf(one)}` })),
              ]}
              value={form.bossUid}
              onChange={(bossUid) => change({ bossUid })}
            />
          </Field>
          <Field label={t('kanal')}>
            <Select
              options={inboundChannels.map((value) => ({ value: String(value), label: translateStoredValue(value) }))}
              value={form.channel}
              onChange={(channel) => change({ channel })}
            />
          </Field>
        </FormGrid>
        <div className="flex justify-end gap-2">
          <Button variant="ghost" onClick={onCancel}>
            {t('anuluj')}
          </Button>
          <Button type="submit" data-zostaw-mikrofon={speech.isSpoken || undefined} variant="primary" busy={isBusy}>
            {t('zapisz')}
          </Button>
        </div>
      </StoredFields>
    </form>
  )
}
