import { nazwaKlientaZOchrona } from '@/core/leads/maskLead'
import { SettingsView } from '@/settings/SettingsView'
import { Skeleton } from '@/ui/Skeleton'
import { settingsBinders } from '../binders/binderTables'
import { guestPieces } from '../binders/guestPieces'
import type { BinderProps } from '../root'
import { handleLogout } from '../session/handleLogout'

export default function Settings({ root }: BinderProps) {
  const { user, settingsTarget, leads, maskLead, lock } = root

  function nazwaKlientaPoId(leadId: string): string {
    const found = leads.find(({ id }) => id === leadId)
    return nazwaKlientaZOchrona(found && maskLead(found), false)
  }

  return (
    <SettingsView
      key={settingsTarget?.klucz ?? 'ustawienia'}
      startTab={settingsTarget?.tab}
      startKotwica={settingsTarget?.kotwica}
      guests={guestPieces(settingsBinders, { root }, <Skeleton />)}
      user={user}
      userOrgId={user.orgId}
      currentUserRole={user.role}
      orgData={root.currentOrgData}
      theme={root.theme}
      toggleTheme={root.toggleTheme}
      isSidebarCollapsed={root.isSidebarCollapsed}
      setIsSidebarCollapsed={root.setIsSidebarCollapsed}
      rowPreferences={root.rowPreferences}
      portfolioPreferences={root.portfolioPreferences}
      hasPin={lock.hasPin}
      savePin={lock.savePin}
      clearPin={lock.clearPin}
      nazwaKlientaPoId={nazwaKlientaPoId}
      handleLogout={handleLogout}
      requestConfirm={root.requestConfirm}
      setAiToast={root.setAiToast}
    />
  )
}
