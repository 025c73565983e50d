import { FileCheck } from 'lucide-react'
import { useState } from 'react'
import type { GivenConsent } from '@/core/leads/consents'
import type { Lead } from '@/core/records/lead'
import { Checkbox } from '@/ui/Checkbox'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { Select } from '@/ui/Select'
import { Textarea } from '@/ui/Textarea'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { type ConsentChannel, consentChannels, gdprConsentTemplates } from './consentTemplates'

interface Props {
  lead: Lead
  /** Closes the window once the consent is stored. */
  onSave: (consent: GivenConsent) => Promise<void>
  onClose: () => void
}

export function ConsentModal({ lead, onSave, onClose }: Props) {
  const { t } = useText()
  const templates = gdprConsentTemplates(t)
  const [template, setTemplate] = useState(templates[0])
  const [channel, setChannel] = useState<ConsentChannel>('telefon')
  const [content, setContent, draft] = useDraft(null, lead.id, template.text)
  const [allowsWriting, setAllowsWriting] = useState(false)

  function chooseTemplate(chosenId: string) {
    const chosen = templates.find(({ id }) => id === chosenId) ?? template
    setTemplate(chosen)
    setChannel(chosen.channel ?? channel)
    setContent(chosen.text)
    setAllowsWriting(chosen.allowsWriting === true)
  }

  return (
    <Dialog
      icon={FileCheck}
      title={t('gdpr.consentModalTitle')}
      subtitle={lead.name || lead.fullName}
      draft={draft}
      submitLabel={t('gdpr.saveConsentBtn')}
      submitDisabled={!content.trim()}
      onSubmit={() => onSave({ channel, content, allowsWriting })}
      onClose={onClose}
    >
      <Field label={t('gdpr.templateLabel')} hint={t('gdpr.templateHint')}>
        <Select
          options={templates.map(({ id, label }) => ({ value: id, label }))}
          value={template.id}
          onChange={chooseTemplate}
        />
      </Field>
      <Field label={t('gdpr.channelLabel')}>
        <Select options={consentChannels(t)} value={channel} onChange={setChannel} />
      </Field>
      <Field label={t('gdpr.contentLabel')} required>
        <Textarea autoGrow rows={5} placeholder={t('gdpr.contentPlaceholder')} value={content} onChange={setContent} />
      </Field>
      <Checkbox
        label={t('gdpr.allowsWriting')}
        hint={t('gdpr.allowsWritingHint')}
        checked={allowsWriting}
        onChange={setAllowsWriting}
      />
    </Dialog>
  )
}
