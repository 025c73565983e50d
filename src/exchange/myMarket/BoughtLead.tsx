import { Bell, Flag, Mail, Phone } from 'lucide-react'
import { complaintStatus, isListedLead, refundedStatus } from '@/core/leads/marketLeads'
import { cleanPhone } from '@/core/phoneNumbers'
import type { Lead } from '@/core/records/lead'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Spinner } from '@/ui/Spinner'
import { useText } from '@/ui/useText'
import { formatMarketDate } from '../market/marketLead'
import { protectionStatus, purchaseTerms, termsText } from './myMarket'

interface Props {
  lead: Lead
  onComplain: () => void
}

export function BoughtLead({ lead, onComplain }: Props) {
  const { t } = useText('sek.MyMarketDashboard')
  const { name, phone, email, purchasedAt, status } = lead
  const terms = purchaseTerms(lead)
  const protection = protectionStatus(purchasedAt)

  return (
    <li className="panel flex flex-wrap gap-4 p-4">
      <div className="flex min-w-0 flex-1 basis-64 flex-col gap-1">
        <p className="flex items-center gap-2">
          <strong className="truncate">{name || t('brakImienia')}</strong>
          <Badge>{terms.originalOwnerId ? 'B2B' : t('gielda')}</Badge>
        </p>
        <p className="flex flex-wrap items-center gap-x-4 gap-y-1 text-sm text-soft">
          <span className="flex items-center gap-1.5">
            <Phone size={14} />
            {phone ? (
              <a className="link num" href={`tel:${cleanPhone(phone)}`}>
                {phone}
              </a>
            ) : (
              t('brakNumeru')
            )}
          </span>
          <span className="flex min-w-0 items-center gap-1.5">
            <Mail size={14} />
            <span className="truncate">{email || t('brakMaila')}</span>
          </span>
        </p>
        <p className="caption num">
          {t('kupiono')} {formatMarketDate(purchasedAt)} · {t('cena')} {termsText(terms)}
        </p>
        <Description lead={lead} />
      </div>
      <div className="flex min-w-0 basis-52 flex-col items-end gap-2 text-right narrow:basis-full narrow:items-start narrow:text-left">
        {status !== refundedStatus && <Badge tone={protection.active ? 'success' : 'neutral'}>{protection.text}</Badge>}
        <ComplaintState lead={lead} isProtected={protection.active} onComplain={onComplain} />
      </div>
    </li>
  )
}

function Description({ lead }: Pick<Props, 'lead'>) {
  const { t } = useText('sek.MyMarketDashboard')
  const { message, preferredContactTime, preferredMeeting, meetings = [] } = lead
  if (!message && !preferredContactTime) return null
  return (
    <div className="mt-1.5 flex flex-col gap-1.5 rounded-lg bg-fill px-3 py-2 text-sm">
      {message && (
        <div>
          <p className="caption">{t('opisZWeryfikacjiZespolKelvo')}</p>
          <p className="wrap-anywhere whitespace-pre-line">{message}</p>
        </div>
      )}
      {preferredContactTime && (
        <p>
          <span className="text-muted">{t('godzinaKontaktuWgKlienta')}</span> {preferredContactTime}
          {preferredMeeting && ` • ${preferredMeeting}`}
        </p>
      )}
      {meetings.some(({ source }) => source === 'GIELDA_AUTO') && (
        <p className="flex items-center gap-1.5 text-muted">
          <Bell size={14} className="flex-none" />
          {t('przypomnienieOKontakcieDodaneAutomatyczn')}
        </p>
      )}
    </div>
  )
}

interface StateProps extends Props {
  isProtected: boolean
}

function ComplaintState({ lead, isProtected, onComplain }: StateProps) {
  const { t } = useText()
  const { status, adminComplaintDecision: decision } = lead

  if (status === complaintStatus) {
    return (
      <p className="flex items-center gap-1.5 text-sm text-warning-text">
        <Spinner size={14} />
        {t('myMarket.verifying')}
      </p>
    )
  }
  if (status === refundedStatus) {
    return (
      <div className="text-sm">
        <p className="font-semibold text-success-text">{t('sek.MyMarketDashboard.reklamacjaUznana')}</p>
        <p>{t('myMarket.refunded')}</p>
        {decision && <p className="wrap-anywhere text-muted">"{decision}"</p>}
      </div>
    )
  }
  if (decision) {
    return (
      <div className="text-sm">
        <p className="font-semibold text-danger-text">{t('sek.MyMarketDashboard.reklamacjaOdrzucona')}</p>
        <p className="wrap-anywhere text-muted">
          {t('myMarket.decisionReason')}: "{decision}"
        </p>
      </div>
    )
  }
  if (isListedLead(lead)) return <p className="text-sm text-muted">{t('myMarket.onSale')}</p>
  return isProtected ? (
    <Button icon={Flag} onClick={onComplain}>
      {t('myMarket.fileComplaint')}
    </Button>
  ) : (
    <p className="text-sm text-muted">{t('myMarket.serviceDone')}</p>
  )
}
