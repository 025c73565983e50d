// Forms that are half filled in. A phone ends a page without asking, so the device keeps them, for their author alone.
import { type TypedPart, typedPart, withTypedPart } from '@/core/merging/typedParts'
import { auth } from './accounts'
import { readStoredJson, removeStored, storedKeys, writeStored } from './deviceStore'

/** Their names begin with the client's id. */
const ofClients = [
  'outcome',
  'sale',
  'meeting',
  'entry',
  'leadEdit',
  'correction',
  'sms',
  'claim',
  'portfolio',
  'portfolioNote',
] as const

/** In place of the id of one who has none yet. */
export const newClient = 'new'

/** Never one with a password, a code, a file or somebody's health in it. */
export type FormKind =
  | (typeof ofClients)[number]
  | 'client'
  | 'caller'
  | 'message'
  | 'order'
  | 'reply'
  | 'request'
  | 'bossClient'
  | 'referrer'

/** With what tells its record: for a client's, his id first. */
export type FormName = `${FormKind}:${string}`

const ownPrefix = (uid: string) => `kelvo_form_draft_${uid} `

/** On a support visit the visited person, whose forms go when it ends. */
export function authorOfForms(): string | undefined {
  const account = auth.currentUser
  return (account?.visit ?? account)?.uid
}

/** Null once it is saved or left. Nothing of the `secret` fields is kept, however deep they lie. */
export function keepForm(uid: string, form: FormName, values: object | null, secret: readonly string[] = []): void {
  const open = (name: string, value: unknown) => (secret.includes(name) ? undefined : value)
  if (values) writeStored(ownPrefix(uid) + form, JSON.stringify(values, open))
  else removeStored(ownPrefix(uid) + form)
}

export function keptForm<Values extends object>(uid: string, form: FormName): Partial<Values> {
  return readStoredJson<Partial<Values>>(ownPrefix(uid) + form, {})
}

export function keptForms(uid: string): FormName[] {
  return storedKeys(ownPrefix(uid)).map((key) => key.slice(ownPrefix(uid).length) as FormName)
}

export const kindOf = (form: FormName) => form.slice(0, form.indexOf(':')) as FormKind

/** The client's id, or "global", and what else tells the record; undefined for what is no known client's. */
export function clientOf(form: FormName): [leadId: string, item: string] | undefined {
  const [leadId, ...item] = form.slice(form.indexOf(':') + 1).split(' ')
  const isClients = ofClients.some((kind) => kind === kindOf(form)) && leadId !== newClient
  return isClients ? [leadId, item.join(' ')] : undefined
}

const inWindows = ['outcome', 'sale', 'meeting', 'entry'] as const

export type WindowKind = (typeof inWindows)[number]

/** With the next page: a window, or the view of a new client. The others wait at their record. */
export const opensAgain = (form: FormName) => ['client', ...inWindows].includes(kindOf(form))

/**
 * Whether it changes what is stored already, where others may have changed it too: then a phone's old words never lie over
 * theirs. `item` tells a client's record; undefined for what is no known client's.
 */
const changesRecord: Record<FormKind, boolean | ((item?: string) => boolean)> = {
  outcome: false,
  sale: false,
  meeting: false,
  entry: (item = '') => !item.startsWith('{'),
  leadEdit: true,
  correction: true,
  sms: false,
  claim: false,
  portfolio: (item) => item !== undefined,
  portfolioNote: false,
  client: false,
  caller: false,
  message: false,
  order: false,
  reply: false,
  request: false,
  bossClient: false,
  referrer: false,
}

function isOfRecord(form: FormName): boolean {
  const answer = changesRecord[kindOf(form)]
  return typeof answer === 'function' ? answer(clientOf(form)?.[1]) : answer
}

/** A form as it opened and as it stands now. */
export interface OpenDraft<Values> {
  /** For the record that it makes: stored twice, it is one. */
  id: string
  begunAt: string
  opened: Values
  values: Values
}

/**
 * What a form shows while nothing is typed, or how to make it for the record with this id. A day that it puts in by itself
 * is that on which it was begun.
 */
export type Opened<Values> = Values | ((id: string, begunAt: Date) => Values)

export function valuesOf<Values>(opened: Opened<Values>, id: string, begunAt: string): Values {
  return opened instanceof Function ? opened(id, new Date(begunAt)) : opened
}

export interface KeptDraft {
  id: string
  begunAt: string
  typed: TypedPart
}

/** Only what is typed, never the whole record. */
export function keepDraft<Values>(
  uid: string,
  form: FormName,
  { opened, values, id, begunAt }: OpenDraft<Values>,
  secret?: readonly string[],
): void {
  keepForm(uid, form, { id, begunAt, typed: typedPart(opened, values) } satisfies KeptDraft, secret)
}

/** What an earlier page has left of a form, over the record as it is now. `lost` are the words that gave way to it. */
export function keptDraft<Values>(
  uid: string,
  form: FormName,
  openedBy: Opened<Values>,
): (OpenDraft<Values> & { lost: string }) | undefined {
  const { id, begunAt, typed } = keptForm<KeptDraft>(uid, form)
  if (!id || !begunAt || !typed) return undefined
  const opened = valuesOf(openedBy, id, begunAt)
  const { values, lost } = withTypedPart(typed, opened, { isNew: !isOfRecord(form) })
  return { id, begunAt, opened, values: values as Values, lost }
}

/** Tells of the forms that another page of this person changes, saves or leaves, until the returned function is called. */
export function hearForms(uid: string, hear: (form: FormName) => void): () => void {
  const prefix = ownPrefix(uid)
  const listen = ({ key }: StorageEvent) => key?.startsWith(prefix) && hear(key.slice(prefix.length) as FormName)
  addEventListener('storage', listen)
  return () => removeEventListener('storage', listen)
}

export function forgetForms(uid: string): void {
  for (const form of keptForms(uid)) keepForm(uid, form, null)
}
