/*
 * Turns a stored ledger entry into what the pool's journal and a person's own bonus list show;
 * amounts are divided by 100 and lose their sign, so `typ` has to tell the direction.
 */
import type { Stored } from '@/core/database/documents'
import type { WpisPuli } from '@/core/records/exchange'
import type { LedgerEntry } from '../../../money/wallets'

export function poolEntry({ id, kind, amount, reversed, recipient, details, at, by }: Stored<LedgerEntry>): WpisPuli {
  return {
    id,
    typ: kind,
    kwota: Math.abs(amount) / 100,
    cofnieto: (reversed ?? 0) / 100,
    odbiorca: recipient?.name ?? '',
    opis: details,
    kiedy: at,
    ktoEmail: by,
  }
}
