import { db } from '@/platform/database'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { useText } from '@/ui/useText'
import type { ZakladkaKarty } from '../panel/panelTables'
import { NotesTab } from './NotesTab'
import type { PeopleTabProps } from './peopleTabProps'
import { TalksTab } from './TalksTab'
import { zapiszUprawnienia } from './teamRecords'
import { toldByToast } from './toldByToast'
import { UprawnieniaEdytor } from './UprawnieniaEdytor'

/** The tabs of a person's card that belong to his manager alone. */
export function PeopleTab({ zakladka, ...props }: PeopleTabProps & { zakladka: ZakladkaKarty }) {
  const { t } = useText('sek.PanelLudzie')
  const { agent, me, records, drafts, change } = props
  if (zakladka !== 'rozmowy' && zakladka !== 'uprawnienia') return <NotesTab {...props} />
  if (records.bladLudzi) return <LoadFailed />
  if (!records.arePeopleRead) return <Skeleton />
  if (zakladka === 'rozmowy') return <TalksTab {...props} />

  return (
    <UprawnieniaEdytor
      uprawnienia={records.uprawnienia.find(({ agentUid }) => agentUid === agent.agentUid)}
      draft={drafts.uprawnienia}
      setDraft={(uprawnienia) => change({ uprawnienia })}
      onSave={(draft) => toldByToast(zapiszUprawnienia(db, agent, draft, me.uid), t('uprawnieniaZapisane'))}
    />
  )
}
