import type { ListMark, Row } from '@/core/database/wire'

/** What the server has said of a list. */
export interface ConfirmedList {
  /** What has left the list stays as a row without data, so that an older answer cannot bring it back. */
  rows: Map<string, Row>
  /** Null until the list is whole. */
  mark: ListMark | null
}

/** Of what several lists say of one document, the latest. One list may have lost what another holds in that version. */
export function newestRow(rows: readonly (Row | undefined)[]): Row | undefined {
  let newest: Row | undefined
  for (const row of rows) {
    if (row && (!newest || row[1] > newest[1] || (row[1] === newest[1] && !newest[2]))) newest = row
  }
  return newest
}
