import { recruitmentError } from '@/core/recruitment/errors'
import { Refusal, type RefusalStatus } from '../functions/frame/Refusal'
import { say } from '../say'

const statuses: Record<string, RefusalStatus> = {
  brak_uprawnien: 403,
  limit: 429,
  limit_plikow: 429,
  plik_za_duzy: 413,
}

/** Recruitment's screens word a refusal by its code. */
export function recruitmentRefusal(blad: string, fields: Refusal['fields'] = {}): Refusal {
  return new Refusal(statuses[blad] ?? 400, recruitmentError(blad, say) || say('server.wrongInput'), {
    blad,
    ...fields,
  })
}
