import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { hostContacts, postToHost } from '@/platform/hostChannel'

export function syncContactsToPhone({ leads, setAiToast }: { leads: readonly Lead[]; setAiToast: SetToast }): void {
  const isSent = postToHost({ type: 'SYNC_CONTACTS', contacts: hostContacts(leads), silent: false })
  setAiToast({ type: 'info', message: translate(isSent ? 'app.toastSyncing' : 'app.alertMobileOnly') })
}
