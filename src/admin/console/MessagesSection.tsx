import { Send } from 'lucide-react'
import { useState } from 'react'
import { smsScenarios } from '@/core/contact/smsAutomations'
import { formatDateTime } from '@/core/time/formatDates'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Field } from '@/ui/Field'
import { LoadFailed } from '@/ui/LoadFailed'
import { LocalLinksNotice } from '@/ui/LocalLinksNotice'
import { Table } from '@/ui/Table'
import { Textarea } from '@/ui/Textarea'
import { TextInput } from '@/ui/TextInput'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { askAdmin, withToast } from '../adminCall'
import { useOutbox } from './useOutbox'

const ruleKeys: Record<(typeof smsScenarios)[number], string> = {
  Welcome: 'sek.SuperAdminDashboard.regulaWelcome',
  NoContact: 'sek.SuperAdminDashboard.regulaNoContact',
  MeetingReminder: 'sek.SuperAdminDashboard.regulaMeeting',
  Birthday: 'sek.SuperAdminDashboard.regulaBirthday',
  PolicyRenewal: 'sek.SuperAdminDashboard.regulaRenewal',
}

const channelKeys = {
  email: 'sek.SuperAdminDashboard.kanalEmail',
  sms: 'sek.SuperAdminDashboard.kanalSms',
  push: 'sek.SuperAdminDashboard.kanalPush',
}

export function MessagesSection() {
  const { t } = useText()
  const outbox = useOutbox()
  const [phone, setPhone] = useState('')
  const [message, setMessage] = useDraft(null, '', '')

  async function send() {
    const isSent = await withToast(
      () => askAdmin('sendKelvoSms', { phone, message }),
      t(outbox.sendsSms === false ? 'sek.SuperAdminDashboard.smsZostal' : 'sek.SuperAdminDashboard.smsWyslany'),
    )
    if (!isSent) return
    setMessage('')
    outbox.load()
  }

  return (
    <>
      <Card title={t('smsLab.directTest')} text={t('smsLab.directTestDesc')}>
        <div className="flex flex-col gap-3">
          <Field label={t('sek.SuperAdminDashboard.telefon')}>
            <TextInput type="tel" placeholder={t('smsLab.phonePlaceholder')} value={phone} onChange={setPhone} />
          </Field>
          <Field label={t('sek.SuperAdminDashboard.tresc')}>
            <Textarea maxLength={1000} value={message} onChange={setMessage} />
          </Field>
          <Button className="self-start" icon={Send} disabled={!phone.trim() || !message.trim()} onClick={send}>
            {t('smsLab.sendTest')}
          </Button>
        </div>
      </Card>
      <Card title={t('smsLab.activeRules')}>
        <ul className="flex list-disc flex-col gap-1 pl-5 text-sm">
          {smsScenarios.map((scenario) => (
            <li key={scenario}>{t(ruleKeys[scenario])}</li>
          ))}
        </ul>
      </Card>
      <Card flush title={t('sek.SuperAdminDashboard.skrzynka')} text={t('sek.SuperAdminDashboard.skrzynkaOpis')}>
        {outbox.failure ? (
          <LoadFailed text={outbox.failure} onRetry={outbox.load} />
        ) : (
          <Table
            loading={!outbox.messages}
            rows={outbox.messages ?? []}
            rowKey={({ id }) => id}
            empty={t('sek.SuperAdminDashboard.pusto')}
            columns={[
              { header: t('sek.SuperAdminDashboard.kiedy'), cell: ({ at }) => formatDateTime(at) },
              { header: t('sek.SuperAdminDashboard.kanal'), cell: ({ channel }) => t(channelKeys[channel]) },
              {
                header: t('sek.SuperAdminDashboard.komu'),
                cell: ({ to }) => <span className="wrap-anywhere">{to}</span>,
              },
              {
                header: t('sek.SuperAdminDashboard.tresc'),
                cell: ({ subject, text }) => <span className="wrap-anywhere">{subject || text}</span>,
              },
            ]}
          />
        )}
      </Card>
    </>
  )
}

/** In the console's head: whoever writes to people here should know what doesn't reach them. */
export function ReachNotices() {
  const { t } = useText('sek.SuperAdminDashboard')
  const outbox = useOutbox()
  return (
    <>
      {outbox.isLocal && <Banner tone="warning">{t('wiadomosciZostaja')}</Banner>}
      <LocalLinksNotice />
    </>
  )
}
