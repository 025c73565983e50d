import { Download, UserRoundX } from 'lucide-react'
import { leadIndexCollection } from '@/core/database/paths'
import { maskLeadForManager, translateMask } from '@/core/leads/maskLead'
import type { Lead, LeadIndexRecord } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { SessionUser } from '@/core/records/user'
import { withColon } from '@/core/texts/text'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { InPortions } from '@/ui/InPortions'
import { Skeleton } from '@/ui/Skeleton'
import { useDocument } from '@/ui/useLive'
import { useText } from '@/ui/useText'

interface Actions {
  viewer: SessionUser
  office: Organization | null
  nameOf: (email: string) => string
  onExport: (lead: Lead) => Promise<void>
  onForget: (lead: Lead) => void
}

export interface DeletedClientsProps extends Actions {
  ids: readonly string[]
  onClose: () => void
}

/** Their data stay until somebody erases them, and nothing else leads there. */
export function DeletedClients({ ids, onClose, ...actions }: DeletedClientsProps) {
  const { t } = useText('sek.SettingsView')
  return (
    <Dialog forReading size="lg" icon={UserRoundX} title={t('usunieciNaZawsze')} onClose={onClose}>
      <p className="text-soft">{t('usunieciOpis')}</p>
      <ul className="panel">
        <InPortions items={ids} portion={100}>
          {(id) => <DeletedClient key={id} id={id} {...actions} />}
        </InPortions>
      </ul>
    </Dialog>
  )
}

/** Anybody can write such an entry in the journal, so the client's own record says whether he is deleted. */
function DeletedClient({ id, viewer, office, nameOf, onExport, onForget }: Actions & { id: string }) {
  const { t } = useText()
  const { record, loading, error } = useDocument<LeadIndexRecord>([leadIndexCollection, id])
  const isDeleted = record?.deleted && record.isSystemHidden
  if (!record || !isDeleted) {
    const state = error ? t('kit.loadFailed') : t('sek.SettingsView.klientaNieMa')
    return <li className="border-b px-4 py-3 text-muted last:border-b-0">{loading ? <Skeleton lines={1} /> : state}</li>
  }
  const lead = maskLeadForManager(record, viewer, true, office)
  return (
    <li className="flex items-center gap-2 border-b px-4 py-2 last:border-b-0">
      <div className="min-w-0 flex-1">
        <p className="truncate font-medium">
          {translateMask(lead.name || lead.fullName || lead.companyName) || t('emailStudio.noName')}
        </p>
        {lead.agentEmail && (
          <p className="caption truncate">
            {withColon(t('userMgmt.roleAdvisor'))} {nameOf(lead.agentEmail)}
          </p>
        )}
      </div>
      <Button icon={Download} compact onClick={() => onExport(lead)}>
        {t('gdpr.exportDataBtn')}
      </Button>
      <Button variant="danger-quiet" icon={UserRoundX} compact onClick={() => onForget(lead)}>
        {t('gdpr.forgetRightBtn')}
      </Button>
    </li>
  )
}
