import { LifeBuoy } from 'lucide-react'
import { useState } from 'react'
import { namesAmong } from '@/core/people/people'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { RadioGroup } from '@/ui/RadioGroup'
import { Select } from '@/ui/Select'
import { useText } from '@/ui/useText'
import type { Helper, SupportRequest } from './leadLoans'
import { loanDurations } from './loanDurations'

interface Props {
  helpers: readonly Helper[]
  /** Closes the window once the client is lent. */
  onRequest: (request: SupportRequest) => Promise<void>
  onClose: () => void
}

export function SupportRequestDialog({ helpers, onRequest, onClose }: Props) {
  const { t } = useText()
  const [supporterEmail, setSupporterEmail] = useState('')
  const [hours, setHours] = useState(loanDurations[0].hours)
  const [note, setNote] = useState('')
  const namesOfAll = namesAmong(helpers)

  function nameOf(helper: Helper): string {
    const name = namesOfAll(helper)
    if (!helper.isExternal) return name
    return `${name} ${helper.accessLevel === 'full' ? t('sek.App.zewnPartner') : t('sek.App.zewnWsparcie')}`
  }

  return (
    <Dialog
      icon={LifeBuoy}
      title={t('app.supportModalTitle')}
      submitLabel={t('app.supportRequest')}
      submitDisabled={!supporterEmail}
      onSubmit={() => onRequest({ supporterEmail, hours, note })}
      onClose={onClose}
    >
      {helpers.length === 0 && <Banner>{t('sek.wsparcieICzat.brakPomocnikow')}</Banner>}
      <Field label={t('app.selectSupportAgent')} required>
        <Select
          placeholder={t('app.selectAgentPlaceholder')}
          options={helpers.map((helper) => ({ value: helper.email, label: nameOf(helper) }))}
          value={supporterEmail}
          disabled={helpers.length === 0}
          onChange={setSupporterEmail}
        />
      </Field>
      <Field label={t('app.supportDurationLabel')}>
        <RadioGroup
          options={loanDurations.map((duration) => ({ value: duration.hours, label: t(duration.labelKey) }))}
          value={hours}
          onChange={setHours}
        />
      </Field>
      <PoleTekstowe
        etykieta={t('app.supportComment')}
        podpowiedz={t('app.describeHelp')}
        wiersze={4}
        max={2000}
        value={note}
        onChange={setNote}
      />
    </Dialog>
  )
}
