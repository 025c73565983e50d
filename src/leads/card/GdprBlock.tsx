import { Download, FileCheck, UserRoundX } from 'lucide-react'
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
      <ConsentSummary consents={consents} />
      <Button icon={FileCheck} onClick={() => actions.openConsent(lead)}>
        {t('registerConsentBtn')}
      </Button>
      <Button icon={Download} onClick={() => actions.handleGdprExport(lead)}>
        {t('exportDataBtn')}
      </Button>
      {viewer.isAdminView && (
        <Button variant="danger-quiet" icon={UserRoundX} onClick={() => actions.openForget(lead)}>
          {t('forgetRightBtn')}
        </Button>
      )}
    </div>
  )
}

function ConsentSummary({ consents = [] }: Pick<CardProps, 'consents'>) {
  const { t } = useText('sek.KartaKlienta')
  if (consents.length === 0) return <Banner tone="warning">{t('brakZarejestrowanejZgodyDlaTegoKlienta')}</Banner>
  const [{ registeredAt, channel }] = consents
  const count =
    consents.length === 1 ? t('zarejestrowano1Zgode') : t('zarejestrowanoZgodyZgod', { length: consents.length })

  return (
    <Banner tone="success">
      {count} {t('ostatnia')} {dataPl(registeredAt) || '—'} ({channel || '—'})
    </Banner>
  )
}
