import type { ConsentRecord } from '@/core/records/lead'
import type { Translate } from '@/core/texts/text'

export type ConsentChannel = ConsentRecord['channel']

export interface ConsentTemplate {
  id: string
  /** Without one the chosen channel stays. */
  channel?: ConsentChannel
  /** Its text speaks of SMS and e-mails. */
  allowsWriting?: true
  label: string
  text: string
}

export function gdprConsentTemplates(t: Translate): ConsentTemplate[] {
  return [
    {
      id: 'phone_offer',
      channel: 'telefon',
      label: t('gdpr.templates.phone_offer.label'),
      text: t('gdpr.templates.phone_offer.text'),
    },
    {
      id: 'phone_marketing',
      channel: 'telefon',
      allowsWriting: true,
      label: t('gdpr.templates.phone_marketing.label'),
      text: t('gdpr.templates.phone_marketing.text'),
    },
    {
      id: 'web_form',
      channel: 'web',
      label: t('gdpr.templates.web_form.label'),
      text: t('gdpr.templates.web_form.text'),
    },
    {
      id: 'paper_document',
      channel: 'papier',
      label: t('gdpr.templates.paper_document.label'),
      text: t('gdpr.templates.paper_document.text'),
    },
    {
      id: 'email_reply',
      channel: 'email',
      label: t('gdpr.templates.email_reply.label'),
      text: t('gdpr.templates.email_reply.text'),
    },
    { id: 'custom', label: t('gdpr.templates.custom.label'), text: '' },
  ]
}

export function consentChannels(t: Translate): { value: ConsentChannel; label: string }[] {
  return [
    { value: 'telefon', label: t('gdpr.channelPhone') },
    { value: 'web', label: t('gdpr.channelWeb') },
    { value: 'papier', label: t('gdpr.channelPaper') },
    { value: 'email', label: t('gdpr.channelEmail') },
  ]
}
