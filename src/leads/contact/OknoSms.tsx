import { MessageSquare, Send } from 'lucide-react'
import type { Lead } from '@/core/records/lead'
import { formatPhone, mobileIn } from '@/core/contact/phoneNumbers'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { DictatedTextarea } from '@/ui/dictation/DictatedTextarea'
import { Fact } from '@/ui/Fact'
import { Field } from '@/ui/Field'
import { useDictatedText } from '@/ui/dictation/useDictatedText'
import { useText } from '@/ui/useText'
import { longestSms } from './phoneRemote'
import { useSmsSending } from './useSmsSending'

interface Props {
  lead: Pick<Lead, 'id' | 'name' | 'phone'>
  initialText?: string
  onSend: (text: string) => Promise<void>
  onClose: () => void
}

export function OknoSms({ lead, initialText = '', onSend, onClose }: Props) {
  const { t } = useText()
  const draft = useDictatedText({
    form: 'sms',
    // Whoever asks for another text gets that one.
    recordId: `${lead.id} ${initialText}`,
    initial: initialText,
    max: longestSms,
    listeningText: t('app.toastRecordingSms'),
  })
  const { send, isSending, sendButton } = useSmsSending(draft, onSend)

  return (
    <Dialog
      title={t('app.smsModalTitle')}
      subtitle={t('app.smsModalSubtitle')}
      icon={MessageSquare}
      draft={draft}
      isStoring={isSending}
      onClose={onClose}
      footer={
        <Button {...sendButton} icon={Send}>
          {t('app.smsSend')}
        </Button>
      }
    >
      <Fact label={t('sek.OknoSms.odbiorcaWiadomosci')}>
        <span className="font-medium">{lead.name}</span>{' '}
        <span className="num text-muted">{formatPhone(mobileIn(lead.phone) ?? lead.phone)}</span>
      </Fact>
      <Field label={t('sek.OknoSms.trescWiadomosci')} hint={t('sek.OknoSms.dlugoscZnakow', { n: draft.text.length })}>
        <DictatedTextarea
          draft={draft}
          rows={5}
          placeholder={t('sek.OknoSms.wpiszTrescSmsALubNagraj')}
          listeningPlaceholder={t('sek.OknoSms.sluchamDyktowaniaSms')}
          micLabel={t('app.smsDictate')}
          onSend={send}
        />
      </Field>
    </Dialog>
  )
}
