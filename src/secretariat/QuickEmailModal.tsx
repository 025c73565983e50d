import { useState } from 'react'
import { topicInWords } from '@/core/leads/leadVocabulary'
import type { Delegation } from '@/core/records/secretariat'
import { hasMail } from '@/core/settings'
import type { LanguageCode } from '@/core/texts/languages'
import { translate } from '@/core/texts/text'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Fact } from '@/ui/Fact'
import { useText } from '@/ui/useText'
import { useWritten } from '@/ui/useWritten'
import { type MailedClient, sendQuickEmail } from './quickMail'

interface Props {
  item: (MailedClient & { topic?: string }) | null
  boss: Pick<Delegation, 'bossUid' | 'bossEmail' | 'bossName'>
  /** Of the adviser, in whose name she writes. */
  language: LanguageCode
  actorEmail: string
  onClose: () => void
}

const longestDictatedSubject = 200
const longestDictatedMessage = 5000

/** An assistant writes to a client. He sees the adviser as the sender. */
export function QuickEmailModal(props: Props) {
  const { item, language } = props
  const subject = useWritten({ language }, () =>
    item?.topic ? translate('sek.QuickEmailModal.wSprawie', { temat: topicInWords(item.topic) }) : '',
  )
  return subject !== null && <QuickEmail {...props} offered={subject} />
}

function QuickEmail({ item, boss, language, offered, actorEmail, onClose }: Props & { offered: string }) {
  const { t } = useText('sek.QuickEmailModal')
  const { t: text } = useText()
  const [subject, setSubject] = useState(offered)
  const [message, setMessage] = useState('')
  const [error, setError] = useState<'blank' | 'noMail' | 'failed' | null>(null)
  const name = boss.bossName || boss.bossEmail
  if (!item) return null

  async function send(to: MailedClient) {
    if (!message.trim()) return setError('blank')
    if (!hasMail) return setError('noMail')
    setError(null)
    const { bossUid, bossEmail, bossName } = boss
    try {
      await sendQuickEmail(db, { item: to, subject, message, language, actorEmail, bossUid, bossEmail, bossName })
      setAiToast({ type: 'success', message: t('mailPoleciWImieniuWCiagu', { p0: name }) })
      onClose()
    } catch (failure) {
      console.error('[Korespondencja]', failure)
      setError('failed')
    }
  }

  return (
    <Dialog
      needsConnection
      title={`${t('eMailWImieniu')} ${name}`}
      submitLabel={`${t('wyslijWImieniu')} ${name}`}
      onSubmit={() => send(item)}
      onClose={onClose}
    >
      <Fact label={t('do')}>
        {item.leadName} {item.leadEmail && <span className="text-muted">{item.leadEmail}</span>}
      </Fact>
      <PoleTekstowe
        etykieta={t('temat')}
        value={subject}
        onChange={setSubject}
        tryb="krotkie"
        max={longestDictatedSubject}
      />
      <PoleTekstowe
        etykieta={t('tresc')}
        podpowiedz={t('dzienDobryPiszeWImieniu', { p0: name })}
        value={message}
        onChange={setMessage}
        wiersze={6}
        max={longestDictatedMessage}
        error={error === 'blank' && t('napiszTrescWiadomosci')}
      />
      <p className="caption">
        {t('klientZobaczyNadawce')}
        {name}
        {t('iOdpowieProstoNaJegoSkrzynke')}
      </p>
      {!hasMail && <Banner tone={error === 'noMail' ? 'danger' : 'warning'}>{text('emailStudio.noMailServer')}</Banner>}
      {error === 'failed' && <Banner tone="danger">{t('nieUdaloSieZapisacWiadomosciDo')}</Banner>}
    </Dialog>
  )
}
