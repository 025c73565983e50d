// The live leads of the index. All who ask for the same leads share one list, so the root finds what was opened ahead.
import { type LeadViewer, leadVisibility } from '@/core/leads/leadAccess'
import { leadIndexCollection } from '@/core/database/paths'
import { type LeadIndexRecord, type LoadedLead, toListLead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import {
  db,
  type ListDelivery,
  listenList,
  onConnectionChange,
  orderBy,
  readServerList,
  type Stop,
  where,
} from '@/platform/database'
import { applyLeadChanges, type ListEntry } from './leadList'

export interface LeadList {
  /** Newest first. A lead that has not changed stays the same object. */
  leads: LoadedLead[]
  /** The last block has come, or the list was refused. */
  isLoaded: boolean
  hasFailed: boolean
}

export const noLeadsYet: LeadList = { leads: [], isLoaded: false, hasFailed: false }

type Watcher = (list: LeadList) => void

/** Who has left a list since the page was loaded: whoever writes about him must be told which client it was. */
const gone = new Map<string, LoadedLead>()

interface SharedList {
  latest?: LeadList
  watchers: Set<Watcher>
  stop: Stop
}

const sharedLists = new Map<string, SharedList>()

/** Ordered so that the first rows are those that stay at the top when the rest has come. */
function constraintsOf(viewer: LeadViewer, deleted: boolean) {
  return [where('deleted', '==', deleted), leadVisibility(viewer), orderBy('listOrder', 'desc')]
}

function keyOf(viewer: LeadViewer, deleted: boolean): string {
  return JSON.stringify(constraintsOf(viewer, deleted))
}

/** What has come so far, if somebody is watching these leads. */
export function watchedLeads(viewer: LeadViewer, deleted: boolean): LeadList | undefined {
  return sharedLists.get(keyOf(viewer, deleted))?.latest
}

/** As some list shows him, or showed him until he left it. */
export function knownLead(leadId: string): LoadedLead | undefined {
  for (const { latest } of sharedLists.values()) {
    const lead = latest?.leads.find(({ id }) => id === leadId)
    if (lead) return lead
  }
  return gone.get(leadId)
}

export function watchLeads(viewer: LeadViewer, deleted: boolean, watcher: Watcher): Stop {
  const key = keyOf(viewer, deleted)
  const known = sharedLists.get(key)
  const shared = known && !known.latest?.hasFailed ? known : openList(viewer, deleted)
  sharedLists.set(key, shared)
  shared.watchers.add(watcher)
  if (shared.latest) watcher(shared.latest)

  return () => {
    shared.watchers.delete(watcher)
    if (shared.watchers.size > 0) return
    shared.stop()
    if (sharedLists.get(key) === shared) sharedLists.delete(key)
  }
}

/** The leads as the server knows them now, once the last of a long list has come. */
export function wholeLeadList(viewer: LeadViewer): Promise<readonly LoadedLead[]> {
  const stops: Stop[] = []
  const list = new Promise<readonly LoadedLead[]>((resolve, reject) => {
    const refuseOffline = (isOnline: boolean) =>
      isOnline || reject(new UserError(translate('sek.database.potrzebnePolaczenie')))
    const take = ({ records, fromCache, isComplete }: ListDelivery<LeadIndexRecord>) =>
      isComplete && !fromCache && resolve(records.map((record) => toListLead(record)))
    stops.push(
      onConnectionChange(db, refuseOffline),
      listenList<LeadIndexRecord>(db, [leadIndexCollection], constraintsOf(viewer, false), take, reject),
    )
  })
  return list.finally(() => stops.forEach((stop) => stop()))
}

/** Read anew on the server, after all that this device has sent. */
export async function readLeadList(viewer: LeadViewer, deleted: boolean): Promise<LoadedLead[]> {
  const records = await readServerList<LeadIndexRecord>(db, [leadIndexCollection], constraintsOf(viewer, deleted))
  return records.map((record) => toListLead(record))
}

function openList(viewer: LeadViewer, deleted: boolean): SharedList {
  let entries: ListEntry[] = []
  const tell = (news: Partial<LeadList>) => {
    const list = (shared.latest = { ...noLeadsYet, ...shared.latest, ...news })
    for (const watcher of shared.watchers) watcher(list)
  }
  const stop = listenList<LeadIndexRecord>(
    db,
    [leadIndexCollection],
    constraintsOf(viewer, deleted),
    ({ changes, isComplete }) => {
      for (const { kind, record } of changes) {
        if (kind === 'removed') gone.set(record.id, toListLead(record))
      }
      if (changes.length > 0) {
        entries = applyLeadChanges(entries, changes)
        tell({ leads: entries.map(({ lead }) => lead), isLoaded: isComplete })
      } else if (isComplete !== Boolean(shared.latest?.isLoaded)) {
        tell({ isLoaded: isComplete })
      }
    },
    ({ code }) => {
      console.warn(
        `[KLIENCI] lista odrzucona przez bazę (biuro: ${viewer.orgId}, całe: ${viewer.widziCaleBiuro}):`,
        code,
      )
      tell({ isLoaded: true, hasFailed: true })
    },
  )
  const shared: SharedList = { watchers: new Set(), stop }
  return shared
}
