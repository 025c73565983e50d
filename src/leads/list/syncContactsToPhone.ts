import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { hostContacts, postToHost } from '@/platform/hostChannel'

interface Deps {
  phoneBookLeads: readonly Lead[]
  setAiToast: SetToast
}

export function syncContactsToPhone({ phoneBookLeads, setAiToast }: Deps): void {
  const isSent = postToHost({ type: 'SYNC_CONTACTS', contacts: hostContacts(phoneBookLeads), silent: false })
  setAiToast({ type: 'info', message: translate(isSent ? 'app.toastSyncing' : 'app.alertMobileOnly') })
}
