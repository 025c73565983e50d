import { MojePremie } from '@/exchange/pool/MojePremie'
import { handleAgentBackup } from '@/leads/importExport/backups'
import { OknoUstawienKonta } from '@/settings/account/OknoUstawienKonta'
import {
  handleUpdateOffice,
  handleUpdatePassword,
  handleUpdateProfileName,
  handleUpdateProfilePhone,
} from '../handlers/profileHandlers'
import { handleRequestAccountDeletion, withdrawOfficeClosing } from '../handlers/systemHandlers'
import type { BinderProps, Root } from '../root'
import { handleLogout as endSession } from '../session/handleLogout'
import { useActions } from '../useActions'

export default function Account({ root }: BinderProps) {
  const { user, currentOrgData, activeSettingsTab, setActiveSettingsTab, setIsSettingsModalOpen, handleLogout } = root
  const actions = useActions(root, {
    handleUpdateProfileName,
    handleUpdateProfilePhone,
    handleUpdateOffice,
    handleAgentBackup,
    handleRequestAccountDeletion: ({ user }: Root) => handleRequestAccountDeletion({ user, handleLogout: endSession }),
    withdrawOfficeClosing,
  })

  return (
    <OknoUstawienKonta
      {...actions}
      user={user}
      currentOrgData={currentOrgData}
      staff={root.crmUsers}
      activeSettingsTab={activeSettingsTab}
      setActiveSettingsTab={setActiveSettingsTab}
      handleUpdatePassword={handleUpdatePassword}
      handleLogout={handleLogout}
      bonuses={<MojePremie />}
      onClose={() => setIsSettingsModalOpen(false)}
    />
  )
}
