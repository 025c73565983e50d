import { msToIsoDay } from '@/core/time/days'
import { toLowerTrimmed } from '@/core/contact/emails'
import { changesEntry } from '@/core/leads/changesEntry'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { isNews } from '@/core/merging/mergeForm'
import { setOver } from '@/core/leads/standingStatus'
import { leadPath } from '@/core/database/paths'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { ClientType, Lead, LeadFields } from '@/core/records/lead'
import type { Coworker } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { askingFirst } from '@/ui/saveForm'
import type { SetToast } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { arrayUnion, db, updateDocument } from '@/platform/database'

const textFields = [
  'name',
  'email',
  'phone',
  'address',
  'companyName',
  'contactPerson',
  'managerName',
  'managerPhone',
  'managerEmail',
  'nip',
  'policyType',
  'amount',
  'clientIdentity',
  'birthdate',
  'message',
  'source',
  'agentEmail',
] as const

export interface LeadEdit extends Record<(typeof textFields)[number], string> {
  clientType: ClientType
  /** The UTC day. */
  createdAt: string
}

/** `agentOver` is the agent whom the window showed, where it gives the client to another. */
export type Edited = Partial<LeadEdit> & Pick<LeadFields, 'agentOver'>

interface Editor {
  user: { email: string }
  allUsersDisplayList: readonly Pick<Coworker, 'uid' | 'email'>[]
}

interface Deps extends Editor {
  leads: readonly Lead[]
  isGhostMode: boolean
  setAiToast: SetToast
  setEditingLead: (lead: null) => void
  setIsEditModalOpen: (isOpen: boolean) => void
}

const manualSource = 'Ręcznie'

export function leadEditOf(lead: Lead): LeadEdit {
  const texts = Object.fromEntries(textFields.map((field) => [field, String(lead[field] ?? '')]))
  const created = odczytajCzasMs(lead.createdAt)
  return {
    ...(texts as Record<(typeof textFields)[number], string>),
    clientType: lead.clientType === 'Instytucja' ? 'Instytucja' : 'Osoba',
    createdAt: created === null ? '' : msToIsoDay(created),
  }
}

/** Only these are written: a colleague may have changed the others while the window was open. */
export function editedFields(opened: LeadEdit, edit: LeadEdit): Edited {
  const changed = Object.entries(edit).filter(([field, value]) => value !== opened[field as keyof LeadEdit])
  return {
    ...Object.fromEntries(changed),
    ...(edit.agentEmail !== opened.agentEmail && { agentOver: opened.agentEmail }),
  }
}

export async function handleUpdateLead(deps: Deps, leadId: string, edited: Edited): Promise<void> {
  try {
    if (!(await write(deps, leadId, edited))) return
  } catch (error) {
    console.error('Błąd podczas aktualizacji leada:', error)
    return deps.setAiToast({ type: 'error', message: translate('app.alertSaveError') })
  }
  deps.setIsEditModalOpen(false)
  deps.setEditingLead(null)
  deps.setAiToast({ type: 'success', message: translate('app.toastSaved') })
}

/** False when he goes back to the form, since somebody else has given the client away. */
async function write(deps: Deps, leadId: string, edited: Edited): Promise<boolean> {
  const stored = deps.leads.find(({ id }) => id === leadId)
  if (!stored) throw new Error('Nie znaleziono leada w lokalnej bazie.')
  const { agentEmail: theirs = '' } = stored
  const isGivenAway = edited.agentOver !== undefined && toLowerTrimmed(edited.agentOver) !== toLowerTrimmed(theirs)
  const replaced = isGivenAway ? [{ place: '/agentEmail', theirs }] : []
  if (!(await askingFirst(async (shown) => (isNews(replaced, shown) ? replaced : [])))) return false
  const { changes, historyText } = leadUpdate(deps, stored, edited)
  const entries = [
    makeHistoryEntry('system', historyText, deps.user.email),
    changesEntry(stored, changes, deps.user.email),
  ].filter((entry) => entry !== undefined)

  await updateDocument(db, leadPath(leadId), {
    ...changes,
    history: deps.isGhostMode ? undefined : arrayUnion(...entries),
  })
  return true
}

/** Editing a new lead takes it into service; one that changes hands is new again, but a client stays a client. */
export function leadUpdate(editor: Editor, stored: Lead, edited: Edited, now = new Date()) {
  const { agentEmail, agentOver: _, createdAt, source, ...texts } = edited
  const isHandedOver = agentEmail !== undefined && toLowerTrimmed(agentEmail) !== toLowerTrimmed(stored.agentEmail)
  const isNewAgain = isHandedOver && stored.status !== statusSprzedana
  const isTakenUp = !isHandedOver && (stored.status || 'Nowy') === 'Nowy'
  const owner = agentEmail || editor.user.email

  const changes: LeadFields = {
    ...texts,
    ...(createdAt && { createdAt: new Date(createdAt).toISOString() }),
    ...(source?.trim() && source !== manualSource && { source }),
    ...((isHandedOver || !stored.agentEmail) && ownerFields(editor, owner)),
    ...(isHandedOver && { agentOver: stored.agentEmail }),
    ...(isNewAgain && { status: 'Nowy' }),
    ...(isTakenUp && { status: 'W obsłudze', ...setOver(stored) }),
    updatedAt: nowIso(now),
  }

  function historyText() {
    if (isHandedOver) return `PRZEKAZANIE: Zmieniono opiekuna na ${owner}.${isNewAgain ? ' Status: NOWY' : ''}`
    if (isTakenUp) return 'Zaktualizowano dane kontaktu. System automatycznie zmienił status na: W obsłudze.'
    return `Zaktualizowano dane kontaktu (Edycja ręczna). Źródło: ${changes.source || stored.source || manualSource}`
  }

  return { changes, historyText: historyText() }
}

/** Where the list of colleagues does not have the address, the server finds the id. */
function ownerFields({ allUsersDisplayList }: Editor, owner: string): LeadFields {
  const agentEmail = toLowerTrimmed(owner)
  return { agentEmail, agentUid: allUsersDisplayList.find(({ email }) => toLowerTrimmed(email) === agentEmail)?.uid }
}
