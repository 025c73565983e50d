import { MessageSquare } from 'lucide-react'
import { Button } from '@/ui/Button'
import { Chip } from '@/ui/Chip'
import { Dialog } from '@/ui/Dialog'
import { DictatedTextarea } from '@/ui/dictation/DictatedTextarea'
import { Field } from '@/ui/Field'
import { useDictatedText } from '@/ui/dictation/useDictatedText'
import { useText } from '@/ui/useText'
import { longestSms } from './phoneRemote'
import { useSmsSending } from './useSmsSending'

export type SmsTemplate = readonly [label: string, text: string]

interface Props {
  recipient: string
  templates: readonly SmsTemplate[]
  onSend: (text: string) => Promise<void>
  onClose: () => void
}

export function PilotSmsDialog({ recipient, templates, onSend, onClose }: Props) {
  const { t } = useText('sek.PilotKontakt')
  const draft = useDictatedText({ max: longestSms })
  const { send, isSending, sendButton } = useSmsSending(draft, onSend)

  return (
    <Dialog
      title={t('smsPrzezPilota')}
      subtitle={recipient}
      icon={MessageSquare}
      draft={draft}
      isStoring={isSending}
      onClose={onClose}
      footer={
        <>
          <Button size="lg" variant="ghost" onClick={onClose}>
            {t('anuluj')}
          </Button>
          <Button {...sendButton}>{t('wyslij')}</Button>
        </>
      }
    >
      {templates.length > 0 && (
        <div className="flex flex-wrap gap-1.5">
          {templates.map(([label, text]) => (
            <Chip key={label} onClick={() => draft.type(text)}>
              {label}
            </Chip>
          ))}
        </div>
      )}
      <Field hint={t('ileZnakow', { n: draft.text.length })}>
        <DictatedTextarea
          draft={draft}
          rows={5}
          maxLength={longestSms}
          aria-label={t('trescWiadomosci')}
          placeholder={t('trescWiadomosci')}
          onSend={send}
        />
      </Field>
    </Dialog>
  )
}
