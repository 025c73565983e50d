/*
 * Renders a titled dashboard section with a grid of buttons, one for each of the first few leads,
 * and a link in its header to the full list. The order is the caller's: nothing is sorted here. A
 * press on a row hands the lead's id to `onOpenLead`, while the name goes through `translateMask`
 * and `renderSafe` before it is shown. An empty list keeps the section and its link and adds an
 * empty state.
 */
import { Users } from 'lucide-react'
import { translateMask } from '@/core/leads/maskLead'
import { isGroupClient } from '@/core/policies/policies'
import type { Lead } from '@/core/records/lead'
import { renderSafe } from '@/core/texts/textTools'
import { LeadSourceBadge } from '@/leads/LeadSourceBadge'
import { Avatar } from '@/ui/Avatar'
import { EmptyState } from '@/ui/EmptyState'
import { PageSection } from '@/ui/PageSection'
import { useText } from '@/ui/useText'
import { OnwardLink } from './OnwardLink'

/**
 * A longer list is cut without a hint: of 9 leads the first 6 get a row and the other 3 do not.
 */
const mostShown = 6

interface Props {
  title: string
  /** The newest first. */
  leads: readonly Lead[]
  onOpenLead: (leadId: string) => unknown
  onShowList: () => void
}

export function NewestClients({ title, leads, onOpenLead, onShowList }: Props) {
  const { t } = useText('dashboard')

  return (
    <PageSection title={title} actions={<OnwardLink onClick={onShowList}>{t('fullBase')}</OnwardLink>}>
      {leads.length === 0 && <EmptyState icon={Users} title={t('noDataToShow')} />}
      <div className="grid gap-x-8 @2xl/area:grid-cols-2">
        {leads.slice(0, mostShown).map((lead) => (
          <button
            key={lead.id}
            type="button"
            className="flex h-12 min-w-0 items-center gap-2.5 border-b px-2 text-left font-medium transition-colors hover:bg-fill"
            onClick={() => onOpenLead(lead.id)}
          >
            <Avatar name={renderSafe(lead.name).charAt(0)} company={isGroupClient(lead)} />
            <span className="min-w-0 flex-1 truncate">{renderSafe(translateMask(lead.name))}</span>
            <LeadSourceBadge source={lead.source} />
          </button>
        ))}
      </div>
    </PageSection>
  )
}
