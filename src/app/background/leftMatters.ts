import type { InboundContact } from '@/core/records/office'
import type { OfficeTask } from '@/core/records/secretariat'
import { warsawToday } from '@/core/time/today'
import { db, readDocument } from '@/platform/database'
import { type FormName, kindOf } from '@/platform/keptForms'
import { contactPath } from '@/secretariat/inbound'
import type { NewClientPrefill } from '@/secretariat/newClient/NewClientModal'
import { officeTaskPath } from '@/secretariat/officeTasks'

/** What a form of the secretariat is about. */
interface Matter {
  about: string
  isOpen: boolean
  /** What is stored of it: the note that closed it, or the id of the record that the form makes. */
  stored: (string | null)[]
}

async function orderOf(id: string): Promise<Matter | null> {
  const order = await readDocument<OfficeTask>(db, officeTaskPath(id))
  return order && { about: order.leadName || order.title, isOpen: order.status === 'open', stored: [order.doneNote] }
}

async function contactOf(id: string, isKnown?: (contact: InboundContact) => boolean): Promise<Matter | null> {
  // Earlier versions knew them by their words.
  const contact = /^[\w-]+$/.test(id) ? await readDocument<InboundContact>(db, contactPath(id)) : null
  return (
    contact && {
      about: contact.leadName || contact.fromName || contact.topic,
      isOpen: contact.outcome === 'open' && !isKnown?.(contact),
      stored: [contact.outcomeNote, contact.requestId, contact.leadId],
    }
  )
}

/** Null when it is gone, undefined for a form that can always be opened again. */
export async function matterOf(name: FormName): Promise<Matter | null | undefined> {
  const item = name.slice(name.indexOf(':') + 1)
  const [first, second, ...words] = item.split(' ')
  switch (kindOf(name)) {
    case 'reply':
      if (first === 'caller') return contactOf(second)
      return first === 'done' || first === 'rejected' ? orderOf(second) : undefined
    case 'request':
      return words.join(' ') ? contactOf(words.join(' ')) : undefined
    case 'bossClient': {
      const { contactId, fromName, date = warsawToday() } = JSON.parse(item) as NewClientPrefill
      if (contactId || fromName !== undefined) return contactOf(contactId ?? '', ({ leadId }) => !!leadId)
      return date < warsawToday() ? null : undefined
    }
    default:
      return undefined
  }
}
