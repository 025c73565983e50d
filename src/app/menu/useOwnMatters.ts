import { passesFilter } from '@/office/documents/shownDocuments'
import { useMeetingPolls, useOfficeDocuments } from '@/secretariat/officeLists'

/** Whether he has documents to be signed, or polls, that are still open: without an assistant he sees to them himself. */
export function useOwnMatters(uid: string, orgId: string | null): boolean {
  const documents = useOfficeDocuments(orgId, { ownerUid: uid })
  const polls = useMeetingPolls(orgId, [uid])
  return (
    documents.records.some((document) => passesFilter(document, 'open')) ||
    polls.records.some(({ status, ownerUid }) => status === 'open' && ownerUid === uid)
  )
}
