import type { Account } from '@/core/people/accountWords'
import type { LeadViewer } from '@/core/leads/leadAccess'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { db, listenDocument, type Stop } from '@/platform/database'
import { readStoredJson, writeStored } from '@/platform/deviceStore'
import { mergeUser } from '../session/mergeUser'
import { standingOf } from '../session/standingOf'
import { watchLeads } from './watchLeads'

const viewerKey = 'kelvo_lead_viewer'
/** Time for the root to come and ask for the same leads. */
const keptOpenMs = 10_000

let leaveLeads: Stop | undefined

/** Asks for the leads while the code of the main interface is still on its way. */
export function openLeadsAhead(account: Account): void {
  const { uid } = account.visit ?? account
  const lastViewer = readStoredJson<LeadViewer>(viewerKey, {})
  const isKnown = lastViewer.uid === uid
  if (isKnown) keepOpen(lastViewer)

  const leaveProfile = listenDocument<UserProfile>(db, userPath(uid), ({ record }) => {
    leaveProfile()
    if (!record || isKnown) return
    const user = mergeUser(account, record)
    keepOpen({ ...user, ...standingOf(user, account) })
  })
}

/** So that the next start need not wait for the profile to learn which leads are his. */
export function rememberViewer(viewer: LeadViewer): void {
  writeStored(viewerKey, JSON.stringify(viewer))
}

function keepOpen(viewer: LeadViewer): void {
  leaveLeads?.()
  leaveLeads = watchLeads(viewer, false, () => {})
  setTimeout(leaveLeads, keptOpenMs)
}
