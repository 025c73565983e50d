// Where a tapped notification leads.
import { isIsoDay, localNoon } from '@/core/time/days'
import { normalizeDateInput } from '@/core/time/readTimes'
import type { ViewId } from '@/core/views'
import type { Root } from '../root'

export type DeepLinkDeps = Pick<
  Root,
  | 'beginAt'
  | 'openSecretariat'
  | 'openOffice'
  | 'showRequest'
  | 'navigateToLead'
  | 'globalEvents'
  | 'myAssistantDelegations'
  | 'setPrzypomnienie'
  | 'setCurrentDate'
  | 'setCalendarMode'
  | 'setIsChatOpen'
  | 'setChatRecipient'
>

/** It comes from outside: any field may be missing or of another kind. */
type Payload = Record<string, unknown>

const listingCheckMs = 300
/** On a phone that has just been woken up, the exchange's code and its offers still have to come. */
const listingWaitMs = 20_000

const plainTargets = new Map<unknown, ViewId>([
  ['OPEN_LOGS', 'admin_panel'],
  ['CLIENT_REQUEST', 'z_panelu'],
])

function textOf(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : ''
}

export function openDeepLink(deps: DeepLinkDeps, type: unknown, data: Payload): void {
  console.log('🔗 DEEP LINK TRIGGERED:', type, data)
  const view = plainTargets.get(type)
  if (view) return deps.beginAt(view)

  switch (type) {
    case 'NEW_LEAD':
      if (textOf(data.leadId)) void deps.navigateToLead(textOf(data.leadId))
      return
    case 'CALENDAR_REMINDER':
      return openReminder(deps, data)
    case 'CHAT_MESSAGE':
      return openChat(deps, textOf(data.senderEmail))
    case 'HARD_DEADLINE':
      // Whoever hears of a colleague's may not see the deadline, but its client.
      if (typeof data.leadId === 'string') return openDeepLink(deps, 'NEW_LEAD', data)
      // Older notifications do not say whose it is.
      return deps.myAssistantDelegations.some(({ bossUid }) => bossUid === (data.ownerUid ?? bossUid))
        ? deps.openSecretariat('deadlines')
        : deps.openOffice('deadlines')
    case 'SECRETARIAT_REQUEST':
    case 'SECRETARIAT_SUMMARY':
      return deps.showRequest(textOf(data.requestId))
    case 'OFFICE_TASK':
      return deps.openSecretariat('tasks')
    case 'MARKET_LEAD':
      return openListing(deps, textOf(data.marketLeadId))
  }
}

function openReminder(deps: DeepLinkDeps, data: Payload): void {
  const [leadId, title, body] = [data.leadId, data.title, data.body].map(textOf)
  const eventId = leadId ? '' : textOf(data.eventId)
  const entry = deps.globalEvents.find(({ id }) => id === eventId)
  if (title || body || entry) deps.setPrzypomnienie({ title, body, eventId })
  if (leadId) return void deps.navigateToLead(leadId)

  deps.beginAt('calendar')
  const day = normalizeDateInput(textOf(entry?.date || data.eventDate).slice(0, 10))
  if (!isIsoDay(day)) return
  deps.setCurrentDate(localNoon(day))
  deps.setCalendarMode('day')
}

function openChat(deps: DeepLinkDeps, senderEmail: string): void {
  if (!senderEmail) return
  deps.setChatRecipient(senderEmail)
  deps.setIsChatOpen(true)
}

function openListing(deps: DeepLinkDeps, listingId: string): void {
  deps.beginAt('lead_market')
  if (!listingId) return
  const until = Date.now() + listingWaitMs
  const looking = setInterval(() => {
    const listing = document.getElementById(`market-lead-${listingId}`)
    if (!listing && Date.now() < until) return
    clearInterval(looking)
    listing?.scrollIntoView({ behavior: 'smooth', block: 'center' })
    listing?.click()
  }, listingCheckMs)
}
