// The links by which a client answers without signing in. Only the hash of a link's token is stored.
import { createHash, randomBytes } from 'node:crypto'
import { areSlipsApart } from '@/core/contact/emails'
import { where } from '@/core/database/documents'
import { clientAnswersCollection } from '@/core/database/paths'
import { msPerDay } from '@/core/time/days'
import type { Documents, Reader } from '../database/contract'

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

/** Whether nobody but a stranger has answered for a recommended client, who got the mail to his mistyped address. */
export async function isStrangersAnswer(
  reader: Pick<Reader, 'list'>,
  leadId: string,
  address: string,
): Promise<boolean> {
  const questions = await reader.list<ClientQuestion>([clientAnswersCollection], [where('leadId', '==', leadId)])
  const answered = questions.filter(({ kind, odpowiedz }) => kind === 'polecenie' && odpowiedz)
  return answered.length > 0 && answered.every((one) => !!one.address && areSlipsApart(one.address, address))
}
