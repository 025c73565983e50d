/*
 * Draws the account dialog: a row of tabs, the content of the chosen one, and a logout button in
 * the footer. The chosen tab lives with the caller, which gets every switch through
 * setActiveSettingsTab and passes the new value back in. The dialog keeps no state of its own;
 * each tab receives the user or the handlers it needs, and a tab's result travels back to it as an
 * ActionReport.
 */
import { Building2, Gift, KeyRound, LogOut, UserRound } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Organization } from '@/core/records/organization'
import type { SessionUser, UserProfile } from '@/core/records/user'
import { isRealOfficeId } from '@/core/people/roles'
import type { ActionReport } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { type OfficeDetails, OfficeTab } from './OfficeTab'
import { PasswordTab } from './PasswordTab'
import { ProfileTab } from './ProfileTab'

interface Props {
  user: SessionUser
  /**
   * Going from null to a record turns OfficeTab's key from 'false' to 'true', which remounts it
   * with the loaded values. Later updates of the record keep the key at 'true', so they do not
   * wipe what is being typed.
   */
  currentOrgData: Organization | null
  /** The office's people. */
  staff: readonly UserProfile[]
  /**
   * Compared with 'profile', 'password', 'office' and 'bonuses' below; another string shows no
   * content.
   */
  activeSettingsTab: string
  setActiveSettingsTab: (tab: string) => void
  handleUpdateProfileName: (name: string) => Promise<ActionReport>
  handleUpdateProfilePhone: (phone: string) => Promise<ActionReport>
  handleUpdatePassword: (password: string, repeated: string) => Promise<ActionReport>
  /**
   * Receives only the changed fields, so an absent key means "leave as it is", not "clear".
   */
  handleUpdateOffice: (changed: Partial<OfficeDetails>) => Promise<ActionReport>
  handleAgentBackup: () => Promise<void>
  handleRequestAccountDeletion: () => unknown
  withdrawOfficeClosing: () => Promise<void>
  handleLogout: () => unknown
  /** What another subsystem shows of his account. */
  bonuses: ReactNode
  onClose: () => void
}

export function OknoUstawienKonta(props: Props) {
  const { user, currentOrgData, activeSettingsTab, setActiveSettingsTab, handleLogout, onClose } = props
  const { t } = useText('app')
  // The values must equal the strings compared in the body below. The office tab is spread in from
  // an array of one or none, so a user whose orgId is not a real office gets three tabs, and
  // everybody else gets four with the office before the bonuses.
  const tabs = [
    { value: 'profile', label: t('accountTabProfile'), icon: UserRound },
    { value: 'password', label: t('accountTabPassword'), icon: KeyRound },
    ...(isRealOfficeId(user.orgId) ? [{ value: 'office', label: t('accountTabOffice'), icon: Building2 }] : []),
    { value: 'bonuses', label: t('accountTabBonuses'), icon: Gift },
  ]

  return (
    <Dialog
      title={t('accountCenterTitle')}
      subtitle={t('accountCenterSubtitle')}
      className="basis-120 md:basis-112"
      onClose={onClose}
      footerStart={
        <Button size="lg" variant="danger-quiet" icon={LogOut} onClick={() => handleLogout()}>
          {t('accountLogout')}
        </Button>
      }
    >
      <Tabs className="-mt-3" options={tabs} value={activeSettingsTab} onChange={setActiveSettingsTab}>
        {activeSettingsTab === 'profile' && (
          <ProfileTab
            user={user}
            onRename={props.handleUpdateProfileName}
            onPhone={props.handleUpdateProfilePhone}
            onBackup={props.handleAgentBackup}
          />
        )}
        {activeSettingsTab === 'password' && <PasswordTab onChange={props.handleUpdatePassword} />}
        {activeSettingsTab === 'bonuses' && props.bonuses}
        {activeSettingsTab === 'office' && (
          <OfficeTab
            // The record may still be on its way, and a blank form would replace what it holds.
            key={String(currentOrgData !== null)}
            user={user}
            office={currentOrgData}
            staff={props.staff}
            onSave={props.handleUpdateOffice}
            onRequestClosing={props.handleRequestAccountDeletion}
            onWithdrawClosing={props.withdrawOfficeClosing}
          />
        )}
      </Tabs>
    </Dialog>
  )
}
