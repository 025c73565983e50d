// The mail that confirms an application and tells the candidate what becomes of his data.
import type { Stored } from '@/core/database/documents'
import { candidatesCollection } from '@/core/database/paths'
import type { Kandydat } from '@/core/records/recruitment'
import { translateInto } from '@/core/texts/text'
import { minutaMs, msPerDay } from '@/core/time/days'
import { nowIso } from '@/core/time/today'
import { enqueue } from '../jobs/frame/enqueue'
import type { Services } from '../services'
import { mailCandidate, type MailFault } from './candidateMail'

/** Longer than any sending takes. */
const overdueMs = 10 * minutaMs

const mostToOneAddress = { limit: 3, windowMs: msPerDay }

type Status = NonNullable<Kandydat['emailPotwierdzenie']>

/** Claimed first: whoever comes second sends nothing, and a claim left by a crash is settled later. */
export async function sendConfirmation(
  services: Services,
  candidateId: string,
  { from, sender }: { from: (candidate: Kandydat) => boolean; sender?: string },
): Promise<MailFault | null | 'juz_wyslane'> {
  const { counters, documents } = services
  const path = [candidatesCollection, candidateId]
  const settle = (emailPotwierdzenie: Status) => documents.update(path, { emailPotwierdzenie })

  const candidate = await documents.transaction(async (tx): Promise<Stored<Kandydat> | null> => {
    const found = await tx.find<Kandydat>(path)
    if (!found || !from(found)) return null
    tx.update(path, { emailPotwierdzenie: { stan: 'wysylam', kiedy: nowIso() } satisfies Status })
    enqueue(tx, 'recruitmentMail', { candidateId }, Date.now() + overdueMs)
    return found
  })
  if (!candidate) return 'juz_wyslane'

  const { jezyk = 'pl' } = candidate
  // Whoever fills in the form may name anybody's address.
  const isAsked = !!sender || (await counters.take(['confirmations', candidate.email], mostToOneAddress)).isAllowed
  const letter = {
    subject: translateInto(jezyk, 'server.recruitment.confirmSubject'),
    text: translateInto(jezyk, 'server.recruitment.confirmText'),
    sender,
  }
  const fault = isAsked ? await mailCandidate(services, candidate, letter) : 'limit'
  await settle(
    fault
      ? { stan: 'blad', kod: fault, kiedy: nowIso() }
      : { stan: 'wyslany', kiedy: nowIso(), adres: candidate.email },
  )
  return fault
}

/** What a crash has left behind. The mail may have gone out, so a person decides whether to send it again. */
export function settleLostConfirmation(services: Services, candidateId: string): Promise<void> {
  return breakOff(services, candidateId, ({ stan, kiedy }) => {
    const since = Date.parse(kiedy ?? '') || 0
    return stan === 'wysylam' && Date.now() - since >= overdueMs / 2
  })
}

/** It waited, and is not to be sent by itself any more. */
export function noteUnsentConfirmation(services: Services, candidateId: string): Promise<void> {
  return breakOff(services, candidateId, ({ stan }) => stan === 'czeka' || stan === 'wysylam')
}

function breakOff({ documents }: Services, candidateId: string, isOpen: (status: Status) => boolean): Promise<void> {
  const path = [candidatesCollection, candidateId]
  return documents.transaction(async (tx) => {
    const status = (await tx.find<Kandydat>(path))?.emailPotwierdzenie
    if (!status || !isOpen(status)) return
    tx.update(path, { emailPotwierdzenie: { stan: 'blad', kod: 'przerwano', kiedy: nowIso() } satisfies Status })
  })
}
