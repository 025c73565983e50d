import type { ComponentType } from 'react'
import type { AutoLockState } from '@/auth/useAutoLock'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Organization } from '@/core/records/organization'
import type { PortfolioPreferences, RowPreferences, SessionUser } from '@/core/records/user'
import { czyRolaMenadzera, isRealOfficeId, isSuperAdminEmail } from '@/core/people/roles'
import type { SetToast } from '@/ui/toastMessage'
import type { Icon } from '@/ui/icon'

/** What every panel may take. The profile and the office are live: write them, and these follow. */
export interface SettingsProps extends Pick<AutoLockState, 'hasPin' | 'savePin' | 'clearPin'> {
  user: SessionUser
  userOrgId: string
  currentUserRole: string
  orgData: Organization | null
  theme: 'light' | 'dark'
  toggleTheme: () => void
  isSidebarCollapsed: boolean
  setIsSidebarCollapsed: (isCollapsed: boolean) => void
  rowPreferences: RowPreferences
  portfolioPreferences: PortfolioPreferences
  nazwaKlientaPoId: (leadId: string) => string
  handleLogout: () => unknown
  requestConfirm: RequestConfirm
  setAiToast: SetToast
}

/** The default export of `tabs/<tab id>.ts`. A tab shows while it has a panel to show. */
export interface SettingsTab {
  order: number
  labelKey: string
  icon: Icon
}

/** The default export of `panels/<tab id>/<name>.ts(x)`. A heavy `Panel` may be `lazy`. */
export interface SettingsPanel {
  order: number
  when?: (settings: SettingsProps) => boolean
  Panel: ComponentType<SettingsProps>
}

/** Who may change what holds for the whole office. */
export function runsOffice({ user }: Pick<SettingsProps, 'user'>): boolean {
  return isRealOfficeId(user.orgId) && (czyRolaMenadzera(user) || isSuperAdminEmail(user.email))
}
