// The calls behind the sync window, and the addresses at which calendar programs take a subscription.
import type { FeedState, PushState } from '@/core/records/calendarSharing'
import { callFunction } from '@/platform/callFunction'
import { readStored, removeStored } from '@/platform/deviceStore'

const consentResultKey = 'kelvo_kalendarz_google_wynik'

/** How the consent page was left, when the person has just come back from it. */
export const readConsentResult = () => readStored(consentResultKey, 'session')
export const forgetConsentResult = () => removeStored(consentResultKey, 'session')

async function ask<Answer>(name: string, body: object): Promise<Partial<Answer>> {
  const { ok, status, answer } = await callFunction<Answer>(name, body)
  if (!ok) throw new Error(answer.error ?? `HTTP ${status}`)
  return answer
}

export function askFeed(akcja: 'stan' | 'ustaw' | 'utworz' | 'uniewaznij', fields = {}) {
  return ask<FeedState>('kalendarzLink', { akcja, ...fields })
}

export function askPush(akcja: 'stan' | 'start' | 'synchronizuj' | 'rozlacz' | 'ustaw', fields = {}) {
  return ask<PushState & { adres: string }>('kalendarzGoogle', { akcja, ...fields })
}

export function isPushActive(push: PushState | null): boolean {
  return !!push?.polaczone && push.status === 'aktywne'
}

export function subscriptionLinks(link: string): { labelKey: string; href: string }[] {
  const webcal = link.replace(/^https?:/, 'webcal:')
  const fromWeb = new URLSearchParams({ url: link, name: 'KELVO' })
  return [
    {
      labelKey: 'calendarSync.addGoogle',
      href: `https://calendar.google.com/calendar/r?cid=${encodeURIComponent(webcal)}`,
    },
    { labelKey: 'calendarSync.addApple', href: webcal },
    { labelKey: 'calendarSync.addOutlook', href: `https://outlook.office.com/calendar/addfromweb?${fromWeb}` },
    { labelKey: 'calendarSync.addOutlookCom', href: `https://outlook.live.com/calendar/0/addfromweb?${fromWeb}` },
  ]
}
