import { useState } from 'react'
import { isRealOfficeId } from '@/core/people/roles'
import type { SessionUser } from '@/core/records/user'
import { EmptyState } from '@/ui/EmptyState'
import { type GuestPiece, inOneOrder } from '@/ui/guestPiece'
import { Page } from '@/ui/Page'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { zakladkiZespolu, type ZakladkaZespolu } from './panel/panelTables'
import type { TeamPanel } from './panelTabs'

export interface ZespolProps {
  user: SessionUser
  userOrgId: string | null
  /** Tabs of other subsystems, by the id of the tab. */
  guestsOf: (panel: TeamPanel) => GuestPiece[]
}

/** A manager's panel of his office. */
export function ZespolView({ userOrgId, guestsOf }: ZespolProps) {
  const { t } = useText()
  const [tab, setTab] = useState<ZakladkaZespolu>('pulpit')
  const [openCandidate, setOpenCandidate] = useState<string | null>(null)

  if (!userOrgId || !isRealOfficeId(userOrgId)) {
    return <EmptyState title={t('sek.ZespolView.panelDostepnyTylkoDlaMenadzera')} />
  }

  const guests = guestsOf({ orgId: userOrgId, openAgent: () => setTab('agenci'), openCandidate, setOpenCandidate })
  const tabs = zakladkiZespolu.filter(({ id }) => guests.some(({ place }) => place === id))

  return (
    <Page title={t('nav.managerPanel')}>
      <Tabs
        label={t('nav.managerPanel')}
        options={tabs.map(({ id, labelKey, icon }) => ({ value: id, label: t(labelKey), icon }))}
        value={tab}
        onChange={setTab}
      >
        {inOneOrder(
          [],
          guests.filter(({ place }) => place === tab),
        )}
      </Tabs>
    </Page>
  )
}
