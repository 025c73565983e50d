/*
 * Shows two drawing tools under two tabs and passes the same user and confirmation request to
 * both. The chosen tab only decides which container is hidden; it does not unmount a tool that has
 * been shown, so its state survives a switch. The board is mounted from the start, the schemes
 * panel on the first visit to its tab.
 */
import { Presentation, Workflow } from 'lucide-react'
import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { SessionUser } from '@/core/records/user'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { DiagramEditor } from './board/DiagramEditor'
import { DrawioSchemesPanel } from './schemes/DrawioSchemesPanel'

interface Props {
  user: Pick<SessionUser, 'uid'>
  requestConfirm: RequestConfirm
}

/** Both tools stay as they are while the other one shows. */
export function DiagramsScreen({ user, requestConfirm }: Props) {
  const { t } = useText('diagramy')
  const [tab, setTab] = useState<'board' | 'schemes'>('board')
  // Never goes back to false. If the panel hung on `tab` instead, leaving the tab would unmount it
  // and lose its state.
  const [wereSchemesOpened, setSchemesOpened] = useState(false)

  function choose(tab: 'board' | 'schemes') {
    setTab(tab)
    if (tab === 'schemes') setSchemesOpened(true)
  }

  return (
    <div className="flex h-full min-h-100 flex-col">
      <Tabs
        className="flex-none px-5 narrow:px-3"
        value={tab}
        onChange={choose}
        options={[
          { value: 'board', label: t('tabBoard'), icon: Presentation },
          { value: 'schemes', label: t('tabSchemes'), icon: Workflow },
        ]}
      />
      <div hidden={tab !== 'board'} className="min-h-0 flex-1">
        <DiagramEditor user={user} requestConfirm={requestConfirm} />
      </div>
      <div hidden={tab !== 'schemes'} className="min-h-0 flex-1">
        {wereSchemesOpened && <DrawioSchemesPanel user={user} requestConfirm={requestConfirm} />}
      </div>
    </div>
  )
}
