import { DeleteAccountPanel } from '@/auth/security/DeleteAccountPanel'
import { getAgentMarketBalanceRozbicie } from '@/exchange/hubService'
import { runsOffice } from '@/settings/settingsPanel'
import type { BinderProps } from '../../root'
import { handleLogout } from '../../session/handleLogout'

export default function DeleteAccount({ root }: BinderProps) {
  const { user, setAiToast } = root
  return (
    <DeleteAccountPanel
      user={user}
      hasOfficeExport={runsOffice({ user })}
      readWallet={getAgentMarketBalanceRozbicie}
      handleLogout={handleLogout}
      setAiToast={setAiToast}
    />
  )
}
