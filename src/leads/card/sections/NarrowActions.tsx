import { Archive, ArchiveRestore, LifeBuoy, Undo2 } from 'lucide-react'
import { isLentTo } from '@/core/leads/leadAccess'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import type { CardProps, CardSection } from '../cardProps'
import { ExchangeButtons } from '../ExchangeButtons'
import { ManagerPreviewButton } from '../ManagerPreviewButton'

export default { place: 'bottom', order: 200, Component: NarrowActions } satisfies CardSection

/** What a narrow screen offers of the management section. */
function NarrowActions(card: CardProps) {
  const { t } = useText()
  const { lead, viewer, actions } = card
  const mayManage = viewer.mayManage && !lead.deleted

  return (
    <div className="flex flex-wrap gap-2 border-t p-3 @2xl/area:px-4 empty:hidden wide:hidden">
      <ManagerPreviewButton {...card} />
      {mayManage && !lead.isSupportActive && (
        <Button compact icon={LifeBuoy} className="@2xl/area:grow" onClick={() => actions.openSupportRequest(lead.id)}>
          {t('leadCard.requestSupport')}
        </Button>
      )}
      {!lead.deleted && lead.isSupportActive && (mayManage || isLentTo(lead, viewer.user)) && (
        <Button icon={Undo2} className="grow" onClick={() => actions.openFinishSupport(lead.id)}>
          {t('sek.KartaKlienta.zakonczWsparcie')}
        </Button>
      )}
      {mayManage && <ExchangeButtons {...card} className="grow" />}
      {mayManage && (
        <Button variant="ghost" icon={Archive} className="grow" onClick={() => actions.openArchive(lead.id)}>
          {t('app.moveToArchive')}
        </Button>
      )}
      {viewer.mayManage && lead.deleted && (
        <Button icon={ArchiveRestore} className="grow" onClick={() => actions.restoreLead(lead.id)}>
          {t('leadCard.restoreContact')}
        </Button>
      )}
    </div>
  )
}
