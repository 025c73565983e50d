import { AudioLines, House, Mail, MapPinned, MessageSquare, Navigation, Pencil, Phone } from 'lucide-react'
import { useState } from 'react'
import { translateMask } from '@/core/leads/maskLead'
import { cleanPhone, formatPhone } from '@/core/contact/phoneNumbers'
import { renderSafe } from '@/core/texts/textTools'
import { openMapDirections, openMapSearch } from '@/platform/systemLinks'
import { CopyButton } from '@/ui/CopyButton'
import { Fact } from '@/ui/Fact'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import type { CardProps } from './cardProps'
import { NearbyClients } from './NearbyClients'

/** A masked lead has no contact buttons: they would dial and write to its placeholders. */
export function ClientProfileBox(card: CardProps) {
  const { t } = useText()
  const { lead, viewer, anchors, actions } = card

  return (
    <section>
      <div className="flex min-h-11 items-center">
        <h3 className="flex-1 font-semibold">{t('leadCard.clientProfile')}</h3>
        {viewer.mayEdit && !lead.deleted && !lead.isMaskedByRodo && (
          <IconButton
            id={anchors.editLead}
            label={t('leadCard.editClient')}
            icon={Pencil}
            onClick={() => actions.openLeadEdit(lead.id)}
          />
        )}
      </div>
      <div className="items-start gap-x-8 @2xl/area:@max-5xl/area:grid @2xl/area:@max-5xl/area:grid-cols-2">
        <Fact label={t('leadCard.fullName')}>{renderSafe(translateMask(lead.name))}</Fact>
        <PhoneFact {...card} />
        <EmailFact {...card} />
        <AddressFact {...card} />
        <Fact label={t('leadCard.birthDate')}>{renderSafe(lead.birthdate, '-')}</Fact>
      </div>
    </section>
  )
}

function PhoneFact({ lead, anchors, actions }: CardProps) {
  const { t } = useText()
  const { handleInitiateSms, handleInitiateCall, openTrainer, setAiToast } = actions
  const reach = (contact: typeof handleInitiateSms) =>
    cleanPhone(lead.phone) ? contact(lead) : setAiToast({ type: 'info', message: t('secretariat.noPhone') })
  const buttons = (
    <>
      <IconButton
        id={anchors.sms}
        label={t('app.tooltipSendSms')}
        icon={MessageSquare}
        onClick={() => reach(handleInitiateSms)}
      />
      <IconButton
        id={anchors.call}
        label={t('app.tooltipCall')}
        icon={Phone}
        onClick={() => reach(handleInitiateCall)}
      />
      <IconButton label={t('app.tooltipRecordCall')} icon={AudioLines} onClick={() => openTrainer(lead)} />
    </>
  )

  return (
    <Fact label={t('leadCard.phone')} actions={!lead.isMaskedByRodo && buttons}>
      <span className="num select-all">{formatPhone(renderSafe(lead.phone))}</span>
    </Fact>
  )
}

function EmailFact({ lead, actions }: CardProps) {
  const { t } = useText()
  const [mailbox, ...domain] = renderSafe(lead.email).split(/(?=@)/)
  const buttons = lead.email && (
    <>
      <CopyButton
        text={lead.email}
        label={t('app.copyTitle')}
        onCopied={() => actions.setAiToast(t('app.toastCopiedEmail'))}
      />
      <IconButton label={t('app.writeNoteTitle')} icon={Mail} onClick={() => actions.handleSendEmail(lead)} />
    </>
  )

  return (
    <Fact label={t('leadCard.email')} actions={!lead.isMaskedByRodo && buttons}>
      <span className="select-all">
        {mailbox}
        <wbr />
        {domain}
      </span>
    </Fact>
  )
}

function AddressFact(card: CardProps) {
  const { t } = useText()
  const { lead, anchors } = card
  const [showsNearby, setShowsNearby] = useState(false)
  const address = lead.isMaskedByRodo ? '' : lead.address
  const buttons = address && (
    <div id={anchors.maps} className="flex gap-0.5">
      <IconButton label={t('app.navMapTitle')} icon={Navigation} onClick={() => openMapDirections(address)} />
      <IconButton label={t('app.viewPropertyTitle')} icon={House} onClick={() => openMapSearch(address)} />
      <IconButton
        id={anchors.nearby}
        label={t('leadCard.nearbyTitle')}
        icon={MapPinned}
        pressed={showsNearby}
        onClick={() => setShowsNearby(!showsNearby)}
      />
    </div>
  )

  return (
    <>
      <Fact label={t('leadCard.address')} actions={buttons}>
        {renderSafe(translateMask(lead.address || (lead.isMaskedByRodo ? '' : lead.city)))}
      </Fact>
      {address && showsNearby && <NearbyClients {...card} />}
    </>
  )
}
