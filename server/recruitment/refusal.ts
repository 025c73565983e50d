import { recruitmentError } from '@/core/recruitment/errors'
import { translate } from '@/core/text'
import { Refusal, type RefusalStatus } from '../functions/frame/Refusal'

const statuses: Record<string, RefusalStatus> = { brak_uprawnien: 403, limit: 429, plik_za_duzy: 413 }

/** Recruitment's screens word a refusal by its code. */
export function recruitmentRefusal(blad: string, fields: Refusal['fields'] = {}): Refusal {
  return new Refusal(statuses[blad] ?? 400, recruitmentError(blad) || translate('server.wrongInput'), {
    blad,
    ...fields,
  })
}
