import { section, translate } from '@/core/text'
import type { ToastMessage } from '@/core/toastMessage'

const text = section('sek.eksportImport')
const mostNamed = 15

/** Rows go by their number in the spreadsheet. */
export interface ImportOutcome {
  /** New clients. */
  stored: number
  /** Further rows of theirs. */
  joined: number
  /** The names of those who were in the list already. */
  known: readonly string[]
  /** That they didn't have yet. */
  addedPolicies: number
  nameless: readonly number[]
  /** With a number that the spreadsheet has cut short. */
  cutNumbers: readonly number[]
  refused: readonly number[]
  /** Stored, but without the texts that should have been a date or an amount. */
  unread: readonly { line: number; unread: readonly string[] }[]
  unknownColumns: readonly string[]
}

function listed(items: readonly (string | number)[]): string {
  return items.slice(0, mostNamed).join(', ') + (items.length > mostNamed ? '…' : '')
}

/** It stays until it is closed: whoever mends the file needs the numbers of the rows. */
export function importReport(outcome: ImportOutcome, lacksFinance: boolean): ToastMessage {
  const { stored, joined, known, addedPolicies, nameless, cutNumbers, refused, unread, unknownColumns } = outcome
  const leftOut = nameless.length + cutNumbers.length + refused.length
  const cells = unread.map(({ line, unread }) => `${line} („${unread.join('”, „')}”)`)
  const hasGaps = cells.length + unknownColumns.length > 0
  const lines = [
    leftOut > 0 && text('zaimportowanoCzesc', { n: stored, bledne: leftOut }),
    nameless.length > 0 && text('bezNazwy', { wiersze: listed(nameless) }),
    cutNumbers.length > 0 && text('skroconyNumer', { wiersze: listed(cutNumbers) }),
    refused.length > 0 && text('odrzucone', { wiersze: listed(refused) }),
    // From an assistant without that scope the server refuses every row with a premium or a policy.
    refused.length > 0 && lacksFinance && translate('delegation.financeBlocked'),
    leftOut > 0 && text('poprawIWczytaj'),
    leftOut === 0 && text(hasGaps ? 'zaimportowanoN' : 'zaimportowano', { n: stored }),
    cells.length > 0 && text('nieodczytane', { wiersze: listed(cells) }),
    joined > 0 && text('polaczoneWiersze', { n: joined }),
    known.length > 0 && text('juzNaLiscie', { n: known.length, klienci: listed(known) }),
    addedPolicies > 0 && text('dopisanePolisy', { n: addedPolicies }),
    unknownColumns.length > 0 && text('nieznaneKolumny', { kolumny: `„${unknownColumns.join('”, „')}”` }),
  ]
  const problem = leftOut > 0 ? 'error' : 'warning'
  return {
    type: leftOut > 0 || hasGaps ? problem : 'success',
    message: lines.filter(Boolean).join('\n'),
    stays: true,
  }
}
