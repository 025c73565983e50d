/*
 * Registers the account deletion panel through a thin wrapper, which passes all settings on and
 * adds whether the user runs an office.
 */
import { DeleteAccountPanel } from '@/auth/security/DeleteAccountPanel'
import { runsOffice, type SettingsPanel, type SettingsProps } from '../../settingsPanel'

function DeleteAccount(settings: SettingsProps) {
  return <DeleteAccountPanel {...settings} hasOfficeExport={runsOffice(settings)} />
}

export default { order: 900, Panel: DeleteAccount } satisfies SettingsPanel
