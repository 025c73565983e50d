import { TwoFactorRequired } from '../dialogs/TwoFactorRequired'
import type { BinderProps } from '../root'

export default function TwoFactorRequirement({ root }: BinderProps) {
  const { openSettings, handleLogout } = root
  return (
    <TwoFactorRequired
      onOpenSettings={() => openSettings('bezpieczenstwo', 'ustawienia-2fa')}
      onLogout={handleLogout}
    />
  )
}
