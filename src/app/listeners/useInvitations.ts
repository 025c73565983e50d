import { dataPath, invitationsCollection } from '@/core/database/paths'
import type { Invitation } from '@/core/records/user'
import { where } from '@/platform/database'
import { useList } from '@/ui/useLive'

export function useInvitations(email: string) {
  const unanswered = [where('recipientEmail', '==', email), where('status', '==', 'pending')]
  return useList<Invitation>(dataPath(invitationsCollection), unanswered).records
}
