/*
 * Turns a refusal code into the error that is thrown, with its HTTP status, its text and the code
 * itself.
 */
import { bledyAgentowStruktury, type StructureRefusal } from '@/core/people/structureRefusals'
import { Refusal, type RefusalStatus } from '../functions/frame/Refusal'
import { say } from '../say'

const statuses: Partial<Record<StructureRefusal, RefusalStatus>> = {
  email_zajety: 409,
  juz_zgloszony: 409,
  limit: 429,
  brak_uprawnien: 403,
  tylko_dyrektor: 403,
  tryb: 403,
  zalatwiony: 409,
  nie_przyjety: 409,
  konto_zmienione: 409,
}

/**
 * A code without an entry above, such as `imie`, gives 400. `fields` come last, so a `kod` among
 * them would win.
 */
export function structureRefusal(kod: StructureRefusal, fields: Refusal['fields'] = {}): Refusal {
  return new Refusal(statuses[kod] ?? 400, say(bledyAgentowStruktury[kod]), { kod, ...fields })
}
