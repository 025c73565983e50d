import { fileLimits } from '@/core/fileRules'
import { claimPath, claimsCollection } from '@/core/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import { officeIdOf } from '@/core/people/roles'
import { mayReadClaim } from '../../access/claimRights'
import { type FileFolder, type FileRequest, isOneOfCaller } from '../fileFolder'

function claimOf({ documents, segments: [, caseId] }: FileRequest) {
  return documents.find<SprawaSzkody>(claimPath(caseId))
}

/** `szkody/<orgId>/<claim>/<file>`. Medical files have no folder that a page could reach. */
export const claimFiles: FileFolder = {
  name: claimsCollection,
  depth: 3,
  limit: fileLimits.claimFile,
  async mayWrite(request) {
    const claim = await claimOf(request)
    if (!claim || !isOneOfCaller(request.caller, claim.agentUid)) return false
    // The office in whose export the file will be: the claim's, or the agent's own.
    return [claim, ...request.caller.actors].some((one) => officeIdOf(one) === request.segments[0])
  },
  async mayRead(request) {
    const claim = await claimOf(request)
    const asked = request.caller.actors.map((actor) => claim && mayReadClaim(actor, claim, request.documents))
    return (await Promise.all(asked)).includes(true)
  },
}
