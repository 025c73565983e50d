import { praiseCollection } from '@/core/database/paths'
import type { Pochwala } from '@/core/records/team'
import { db, where } from '@/platform/database'
import { LoadFailed } from '@/ui/LoadFailed'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { NotatkaAgenta } from './NotatkaAgenta'
import type { PeopleTabProps } from './peopleTabProps'
import { PochwalyAgenta } from './PochwalyAgenta'
import { wyslijPochwale, zapiszNotatke } from './teamRecords'
import { toldByToast } from './toldByToast'

/** Managers read no notes about themselves, and praise others. */
export function NotesTab({ agent, me, drafts, change }: PeopleTabProps) {
  const { t } = useText('sek.PanelLudzie')
  const { orgId, agentUid } = agent
  const isOwn = agentUid === me.uid
  const praise = useList<Pochwala>([praiseCollection], [where('orgId', '==', orgId), where('agentUid', '==', agentUid)])

  return (
    <>
      {!isOwn && (
        <NotatkaAgenta
          agentUid={agentUid}
          draft={drafts.notatka}
          setDraft={(notatka) => change({ notatka })}
          onSave={(draft) => toldByToast(zapiszNotatke(db, agent, draft, me.uid), t('notatkaZapisana'))}
        />
      )}
      {praise.error ? (
        <LoadFailed />
      ) : (
        <PochwalyAgenta
          pochwaly={praise.loading ? undefined : praise.records}
          draft={drafts.pochwala}
          setDraft={(pochwala) => change({ pochwala })}
          onSend={isOwn ? undefined : (text) => toldByToast(wyslijPochwale(db, agent, text, me), t('pochwalaWyslana'))}
        />
      )}
    </>
  )
}
