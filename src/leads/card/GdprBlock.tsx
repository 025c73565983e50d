import { Download, FileCheck, UserRoundX } from 'lucide-react'
import { oralChannel, standingAnswer, standingConsents } from '@/core/leads/consents'
import { isRealOfficeId } from '@/core/people/roles'
import { dataPl } from '@/core/time/formatDates'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import type { CardProps } from './cardProps'

export function GdprBlock({ lead, consents, viewer, anchors, actions, className }: CardProps & { className: string }) {
  const { t } = useText('gdpr')

  return (
    <div id={anchors.gdpr} className={className}>
      <h4 className="caption">{t('sectionLabel')}</h4>
      <ConsentSummary lead={lead} consents={consents} />
      {lead.leftMailingsAt && (
        <Banner tone="warning">{t('leftMailings', { date: dataPl(lead.leftMailingsAt) })}</Banner>
      )}
      <Button icon={FileCheck} onClick={() => actions.openConsent(lead)}>
        {t('registerConsentBtn')}
      </Button>
      <Button icon={Download} onClick={() => actions.handleGdprExport(lead)}>
        {t('exportDataBtn')}
      </Button>
      {(viewer.isAdminView || !isRealOfficeId(viewer.user.orgId)) && (
        <Button variant="danger-quiet" icon={UserRoundX} onClick={() => actions.openForget(lead)}>
          {t('forgetRightBtn')}
        </Button>
      )}
    </div>
  )
}

function ConsentSummary({ lead, consents }: Pick<CardProps, 'lead' | 'consents'>) {
  const { t } = useText('sek.KartaKlienta')
  const { t: text } = useText('sek.OpinieGoogle')
  const standing = standingConsents(lead, consents)
  const answer = standingAnswer(lead)
  const refusal = answer?.zgoda === false && text('brakZgodyNaKontaktData', { data: dataPl(answer.data) })
  if (standing.length === 0) {
    return <Banner tone="warning">{refusal || t('brakZarejestrowanejZgodyDlaTegoKlienta')}</Banner>
  }
  const [{ registeredAt, channel }] = standing
  const count =
    standing.length === 1 ? t('zarejestrowano1Zgode') : t('zarejestrowanoZgodyZgod', { length: standing.length })

  return (
    <>
      {refusal && <Banner tone="warning">{refusal}</Banner>}
      <Banner tone="success">
        {count} {t('ostatnia')} {dataPl(registeredAt) || '—'} (
        {(channel === oralChannel ? t('ustnie') : channel) || '—'})
      </Banner>
    </>
  )
}
