/*
 * Sends an office's data as a ZIP download to whoever holds a valid signed link. The link is
 * checked before the profile is read, then the rights that person has now, and only then does
 * packing start, its output passed on as a stream.
 */
import { Readable } from 'node:stream'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { czyRolaMenadzera, isSuperAdminEmail } from '@/core/people/roles'
import { dzisIso } from '@/core/time/today'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'
import { archiveQuery, archiveRoute, isArchiveLinkValid } from './gdprExportOrganization/archiveLink'
import { packOffice } from './gdprExportOrganization/packOffice'

/**
 * A link may outlast the rights it was made with, so the present profile decides: whoever has
 * changed office, been blocked or lost the manager's role is refused. A super admin's email stands
 * in for the role, but not for the office. A null profile fails the first comparison.
 */
function stillRuns(orgId: string, profile: UserProfile | null): profile is UserProfile {
  return (
    profile?.orgId === orgId && !profile.isBlocked && (czyRolaMenadzera(profile) || isSuperAdminEmail(profile.email))
  )
}

/** A browser downloads without a token, so the signed address from `gdprExportOrganization` is the proof. */
export default serverFunction({
  method: 'GET',
  route: archiveRoute,
  caller: 'anyone',
  throttle: perHour(30),
  query: archiveQuery,
  async handle(call) {
    const { orgId, uid } = call.query
    // A bad link reads no profile and ends in the same 403 as lost rights.
    const reader = isArchiveLinkValid(call.secret, call.query)
      ? await call.documents.find<UserProfile>(userPath(uid))
      : null
    if (!stillRuns(orgId, reader)) throw new Refusal(403, say('server.accounts.linkExpired'))

    // Readable.from works in object mode unless told otherwise; with false its buffer is measured
    // in bytes, not in chunks.
    const archive = Readable.from(packOffice(call, orgId, { uid, email: reader.email }), { objectMode: false })
    return new Response(Readable.toWeb(archive) as ReadableStream, {
      headers: {
        'content-type': 'application/zip',
        'content-disposition': `attachment; filename="kelvo-eksport-biura-${dzisIso()}.zip"`,
        'cache-control': 'no-store',
      },
    })
  },
})
