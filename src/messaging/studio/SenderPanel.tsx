import { useState } from 'react'
import { accentColorChoices } from '@/core/email/emailStyles'
import type { EmailTemplate } from '@/core/records/messages'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { Field } from '@/ui/Field'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import type { StudioSettings } from './useStudioStorage'

interface Props {
  email: string
  ownName: string
  settings: StudioSettings
  save: (patch: Partial<StudioSettings>) => unknown
  template: EmailTemplate
  set: (changes: Partial<EmailTemplate>) => void
  sentToday: number
  dailyLimit: number
}

export function SenderPanel({ email, ownName, settings, save, template, set, sentToday, dailyLimit }: Props) {
  const { t } = useText('emailStudio')
  const { t: text } = useText()
  const [typed, setTyped] = useState<string | null>(null)

  function saveName() {
    if (typed !== null && typed !== settings.senderDisplayName) save({ senderDisplayName: typed })
    setTyped(null)
  }

  return (
    <Card title={t('sendingAsLabel')}>
      <div className="flex flex-col gap-4">
        <Field label={t('senderNameLabel')} hint={t('senderNameHint')}>
          <TextInput
            placeholder={ownName}
            value={typed ?? settings.senderDisplayName}
            onChange={setTyped}
            onBlur={saveName}
          />
        </Field>
        <Field label={t('footerTextLabel')} hint={t('footerTextHint')}>
          <TextInput
            placeholder={t('defaultFooterText')}
            value={template.footerText}
            onChange={(footerText) => set({ footerText })}
          />
        </Field>
        <Field label={t('accentColorLabel')} hint={t('accentColorHint')}>
          <div role="group" className="flex flex-wrap gap-2">
            {accentColorChoices.map(({ key, hex, labelKey }) => (
              <button
                key={key}
                type="button"
                title={text(labelKey)}
                aria-label={text(labelKey)}
                aria-pressed={settings.accentColor === key}
                onClick={() => save({ accentColor: key })}
                style={{ background: hex }}
                className={classes(
                  'size-8 rounded-full touch:size-11',
                  settings.accentColor === key && 'ring-2 ring-text ring-offset-2 ring-offset-panel',
                )}
              />
            ))}
          </div>
        </Field>
        <p className="text-sm text-muted">
          {t('repliesGoToLabel')} {email}
          <br />
          {t('sentTodayLabel', { sent: sentToday, limit: dailyLimit })}
        </p>
      </div>
    </Card>
  )
}
