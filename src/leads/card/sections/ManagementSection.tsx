import { Archive, ArchiveRestore, LifeBuoy, Trash2, Undo2 } from 'lucide-react'
import { isLentTo } from '@/core/leads/leadAccess'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import type { CardProps, CardSection } from '../cardProps'
import { ExchangeButtons } from '../ExchangeButtons'
import { GdprBlock } from '../GdprBlock'
import { ManagerPreviewButton } from '../ManagerPreviewButton'

export default {
  place: 'left',
  order: 150,
  when: ({ lead, viewer }) => viewer.mayManage || (!lead.deleted && Boolean(lead.isSupportActive)),
  Component: ManagementSection,
} satisfies CardSection

const group = 'flex flex-col gap-2 py-3 first:pt-0 last:pb-0 empty:hidden'

/** Who may see and handle the lead, and whether it exists at all. Narrow screens have `NarrowActions` instead. */
function ManagementSection(card: CardProps) {
  const { t } = useText('leadCard')
  const { lead, viewer, anchors } = card

  return (
    <Section id={anchors.management} title={t('managementSection')} className="@max-5xl/area:hidden">
      <div className="divide-y">
        {!lead.deleted && (
          <div className={group}>
            <ManagerPreviewButton {...card} />
            <Support {...card} />
          </div>
        )}
        {viewer.mayManage && (
          <div className={group}>{lead.deleted ? <TrashButtons {...card} /> : <DisposalButtons {...card} />}</div>
        )}
        {(viewer.isAdminView || viewer.isOwner) && <GdprBlock {...card} className={group} />}
      </div>
    </Section>
  )
}

function Support({ lead, viewer, anchors, actions }: CardProps) {
  const { t } = useText('leadCard')

  if (!lead.isSupportActive) {
    return (
      <Button id={anchors.support} icon={LifeBuoy} onClick={() => actions.openSupportRequest(lead.id)}>
        {t('requestSupport')}
      </Button>
    )
  }
  if (isLentTo(lead, viewer.user)) {
    return (
      <Button icon={Undo2} onClick={() => actions.openFinishSupport(lead.id)}>
        {t('finishSupport')}
      </Button>
    )
  }
  return (
    <>
      <Banner icon={LifeBuoy}>
        {t('supportActive')} ({viewer.nameOf(lead.supporterEmail)})
      </Banner>
      {viewer.mayManage && (
        <Button icon={Undo2} onClick={() => actions.openFinishSupport(lead.id)}>
          {t('endSupportEarly')}
        </Button>
      )}
    </>
  )
}

function DisposalButtons(card: CardProps) {
  const { t } = useText('leadCard')
  const { lead, anchors, actions } = card

  return (
    <>
      <ExchangeButtons {...card} />
      <Button id={anchors.archive} icon={Archive} onClick={() => actions.openArchive(lead.id)}>
        {t('archive')}
      </Button>
    </>
  )
}

function TrashButtons({ lead, actions }: CardProps) {
  const { t } = useText('leadCard')
  return (
    <>
      <Button icon={ArchiveRestore} onClick={() => actions.restoreLead(lead.id)}>
        {t('restoreContact')}
      </Button>
      <Button variant="danger-quiet" icon={Trash2} onClick={() => actions.openPermanentDelete(lead.id)}>
        {t('deletePermanent')}
      </Button>
    </>
  )
}
