/*
 * Makes and checks an address that carries its own permission, so nothing about it has to be
 * stored.
 */
import { z } from 'zod'
import { publicUrl } from '@/core/settings'
import { isSigned, signatureOf } from '../../../signedLinks'

const purpose = 'office-archive'
const validForMs = 3_600_000

export const archiveRoute = '/api/eksport-biura'

export const archiveQuery = z.object({ orgId: z.string(), uid: z.string(), until: z.string(), sig: z.string() })

type ArchiveQuery = z.infer<typeof archiveQuery>

/**
 * JSON keeps the borders between the parts: 'a', 'bc' and 'ab', 'c' would be the same text if
 * merely joined.
 */
const signedPart = ({ orgId, uid, until }: Omit<ArchiveQuery, 'sig'>) => JSON.stringify([orgId, uid, until])

export function archiveLink(secret: string, orgId: string, uid: string, now = Date.now()): string {
  const grant = { orgId, uid, until: String(now + validForMs) }
  const query = new URLSearchParams({ ...grant, sig: signatureOf(secret, purpose, signedPart(grant)) })
  return `${publicUrl}${archiveRoute}?${query}`
}

export function isArchiveLinkValid(secret: string, query: ArchiveQuery, now = Date.now()): boolean {
  // At the very millisecond of `until` the address is already over.
  return isSigned(secret, purpose, signedPart(query), query.sig) && now < Number(query.until)
}
