import { organizationPath } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { failureText } from '@/core/texts/userError'
import { addAuditEntry, type NewAuditEntry } from '@/platform/addAuditEntry'
import { db, runTransaction } from '@/platform/database'

export interface OfficeSettingDeps {
  userOrgId: string
  setAiToast: SetToast
}

export interface OfficeSettingChange {
  /** Laid over the stored record at every depth, so one switch of a map leaves the others alone. */
  changes: Partial<Organization>
  journal: NewAuditEntry
  successText: string
}

/** Changes a setting of the whole office and notes it in the office's journal. */
export async function saveOfficeSetting(
  { userOrgId, setAiToast }: OfficeSettingDeps,
  { changes, journal, successText }: OfficeSettingChange,
): Promise<void> {
  try {
    // Not in the queue: these settings protect, and must not seem to before the server has them.
    await runTransaction(db, async (tx) => tx.set(organizationPath(userOrgId), changes, { merge: true }))
  } catch (error) {
    console.error('Błąd zapisu ustawień biura:', error)
    const otherwise = translate('sek.SettingsView.nieUdaloSieZapisacUstawienia')
    setAiToast({ type: 'error', message: failureText(error, otherwise) })
    return
  }
  await addAuditEntry(db, { ...journal, orgId: userOrgId })
  setAiToast({ type: 'success', message: successText })
}
