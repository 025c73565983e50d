import type { Kandydat } from '../records/recruitment'

/** Who of the office has recommended the candidate, as the form shows it. */
export function recommendationToEdit({ polecenie }: Pick<Kandydat, 'polecenie'>) {
  return {
    uid: polecenie?.uid ?? '',
    premia: polecenie?.premia ? String(polecenie.premia) : '',
    wyplacona: polecenie?.wyplacona ?? false,
  }
}
