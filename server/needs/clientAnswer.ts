// The links by which a client answers without signing in. Only the hash of a link's token is stored.
import { createHash, randomBytes } from 'node:crypto'
import { clientAnswersCollection } from '@/core/database/paths'
import { msPerDay } from '@/core/time/days'
import type { Documents } from '../database/contract'

const validDays = 90

interface Asked {
  leadId: string
  agentUid: string
  /** Where the mail went. Earlier ones don't say it. */
  address?: string
}

/** Whether he has an approved needs analysis, or whether he, who was recommended, wants a call. */
type Question = Asked & ({ kind: 'apk'; versionId: string } | { kind: 'polecenie' })

export type ClientQuestion = Question & {
  validUntil: number
  odpowiedz?: 'tak' | 'nie'
}

export function questionPath(token: string): string[] {
  return [clientAnswersCollection, createHash('sha256').update(token).digest('hex')]
}

/** Gives the token of the new link. */
export async function askClient(documents: Documents, question: Question): Promise<string> {
  const token = randomBytes(32).toString('base64url')
  await documents.set(questionPath(token), { ...question, validUntil: Date.now() + validDays * msPerDay })
  return token
}
