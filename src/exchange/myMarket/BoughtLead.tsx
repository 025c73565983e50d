import { Bell, Flag, Mail, Phone, UserRoundX } from 'lucide-react'
import { canComplainMarketLead, isListedLead } from '@/core/leads/marketLeads'
import { cleanPhone, formatPhone } from '@/core/contact/phoneNumbers'
import type { Lead } from '@/core/records/lead'
import { withColon } from '@/core/texts/text'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Spinner } from '@/ui/Spinner'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { formatMarketDate } from '../market/marketLead'
import type { BoughtContact } from '../useBoughtContacts'
import { protectionStatus, termsText } from './myMarket'

interface Props {
  contact: BoughtContact
  onComplain: () => void
  onForget: (lead: Lead) => void
}

export function BoughtLead({ contact, onComplain, onForget }: Props) {
  const { t } = useText()
  const now = useNow()
  const { purchase, lead } = contact
  const terms = purchase ?? lead
  const protection = protectionStatus(purchase, now)

  return (
    <li className="panel flex flex-wrap gap-4 p-4">
      <div className="flex min-w-0 flex-1 basis-64 flex-col gap-1">
        <p className="flex items-center gap-2">
          <strong className="truncate">
            {lead ? lead.name || t('sek.MyMarketDashboard.brakImienia') : t('myMarket.withoutCard')}
          </strong>
          <Badge>{purchase?.sellerUid ? 'B2B' : t('sek.MyMarketDashboard.gielda')}</Badge>
        </p>
        {lead && <Contact lead={lead} />}
        <p className="caption num">
          {t('sek.MyMarketDashboard.kupiono')} {formatMarketDate(purchase?.purchasedAt)} ·{' '}
          {t('sek.MyMarketDashboard.cena')} {terms && termsText(terms)}
        </p>
        {purchase?.sellerName && <p className="caption">{t('myMarket.seller', { kto: purchase.sellerName })}</p>}
        {lead && <Description lead={lead} />}
      </div>
      <div className="flex min-w-0 basis-52 flex-col items-end gap-2 text-right narrow:basis-full narrow:items-start narrow:text-left">
        {purchase?.status !== 'UZNANA' && (
          <Badge tone={protection.active ? 'success' : 'neutral'}>{protection.text}</Badge>
        )}
        <PurchaseState contact={contact} now={now} onComplain={onComplain} />
        {lead && (
          <Button variant="ghost" icon={UserRoundX} onClick={() => onForget(lead)}>
            {t('myMarket.forget')}
          </Button>
        )}
      </div>
    </li>
  )
}

function Contact({ lead: { phone, email } }: { lead: Lead }) {
  const { t } = useText('sek.MyMarketDashboard')
  return (
    <p className="flex flex-wrap items-center gap-x-4 gap-y-1 text-sm text-soft">
      <span className="flex items-center gap-1.5">
        <Phone size={14} />
        {phone ? (
          <a className="link num" href={`tel:${cleanPhone(phone)}`}>
            {formatPhone(phone)}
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
  )
}

function Description({ lead }: { lead: Lead }) {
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

function PurchaseState({ contact, now, onComplain }: Pick<Props, 'contact' | 'onComplain'> & { now: Date }) {
  const { t } = useText()
  const { purchase, lead } = contact

  if (purchase?.status === 'REKLAMACJA') {
    return (
      <p className="flex items-center gap-1.5 text-sm text-warning-text">
        <Spinner size={14} />
        {t('myMarket.verifying')}
      </p>
    )
  }
  if (purchase?.status === 'UZNANA') {
    return (
      <div className="text-sm">
        <p className="font-semibold text-success-text">{t('sek.MyMarketDashboard.reklamacjaUznana')}</p>
        <p>{t('myMarket.refunded')}</p>
        {purchase.decision && <p className="wrap-anywhere text-muted">"{purchase.decision}"</p>}
      </div>
    )
  }
  if (purchase?.status === 'ODRZUCONA') {
    return (
      <div className="text-sm">
        <p className="font-semibold text-danger-text">{t('sek.MyMarketDashboard.reklamacjaOdrzucona')}</p>
        <p className="wrap-anywhere text-muted">
          {withColon(t('myMarket.decisionReason'))} "{purchase.decision}"
        </p>
      </div>
    )
  }
  if (lead && isListedLead(lead)) return <p className="text-sm text-muted">{t('myMarket.onSale')}</p>
  return canComplainMarketLead(purchase, now) ? (
    <Button icon={Flag} onClick={onComplain}>
      {t('myMarket.fileComplaint')}
    </Button>
  ) : (
    <p className="text-sm text-muted">{t('myMarket.serviceDone')}</p>
  )
}
