import { occupancyCollection } from '@/core/database/paths'
import type { TeamOccupancy } from '@/core/records/calendar'
import { isRealOfficeId } from '@/core/people/roles'
import { where } from '@/platform/database'
import { useList } from '@/ui/useLive'

/** When colleagues are busy with clients whom the viewer may not know of. */
export function useOccupancy(orgId: string, isWanted: boolean) {
  const collection = isWanted && isRealOfficeId(orgId) ? [occupancyCollection] : null
  return useList<TeamOccupancy>(collection, [where('orgId', '==', orgId)]).records
}
