// The messages that concern the person, kept live for the messenger.
import { useEffect, useState } from 'react'
import type { Condition, Stored } from '@/core/database/documents'
import { dataPath, messagesCollection } from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import { type ChatMessage, companyChannelId, officeChannelId } from '@/core/records/messages'
import type { SessionUser } from '@/core/records/user'
import { db, listenList, orderBy, where } from '@/platform/database'
import { mergeMessages } from './mergeMessages'

type ChatUser = Pick<SessionUser, 'email' | 'orgId' | 'strukturaId'>

interface Delivered {
  records: readonly Stored<ChatMessage>[]
  /** The server has sent the last of what was there, or has refused. */
  isSettled: boolean
}

function queriesOf({ email, orgId, strukturaId }: ChatUser): Record<string, Condition[]> {
  const toCompany = where('recipientEmail', '==', companyChannelId)
  return {
    'do-mnie': [where('recipientEmail', '==', email)],
    'ode-mnie': [where('senderEmail', '==', email)],
    ...(isRealOfficeId(orgId) && {
      ogloszenia: [where('recipientEmail', '==', officeChannelId), where('orgId', '==', orgId)],
    }),
    ...(strukturaId
      ? { 'firma-dyrektor': [toCompany, where('strukturaId', '==', strukturaId)] }
      : isRealOfficeId(orgId) && { firma: [toCompany, where('biuraStruktury', 'array-contains', orgId)] }),
  }
}

/** `isSettled` tells new messages from those that were there at the start. */
export function useChat({ email, orgId, strukturaId }: ChatUser) {
  const [lists, setLists] = useState<Record<string, Delivered>>({})

  useEffect(() => {
    const queries = Object.entries(queriesOf({ email, orgId, strukturaId }))
    const stops = queries.map(([key, conditions]) =>
      listenList<ChatMessage>(
        db,
        dataPath(messagesCollection),
        [...conditions, orderBy('timestamp', 'desc')],
        ({ records, fromCache, isComplete }) =>
          setLists((known) => {
            const isSettled = known[key]?.isSettled || (!fromCache && isComplete)
            return { ...known, [key]: { records, isSettled } }
          }),
        ({ code }) => {
          console.warn(`[CZAT] nasłuch ${key} odrzucony przez bazę:`, code)
          setLists((known) => ({ ...known, [key]: { records: known[key]?.records ?? [], isSettled: true } }))
        },
      ),
    )
    return () => {
      stops.forEach((stop) => stop())
      setLists({})
    }
  }, [email, orgId, strukturaId])

  const asked = Object.keys(queriesOf({ email, orgId, strukturaId }))
  return {
    messages: mergeMessages(Object.values(lists).map(({ records }) => records)),
    isSettled: asked.every((key) => lists[key]?.isSettled),
  }
}
