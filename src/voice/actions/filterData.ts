import { statusLabel } from '@/core/leads/leadVocabulary'
import { translate } from '@/core/texts/text'
import type { Intent } from './batch'
import { spokenStatus } from './spokenStatus'

export const filterData: Intent = (_batch, payload) => {
  const status = spokenStatus(payload.filterStatus || payload.status)
  if (!status) return { line: translate('quickCapture.filterStatusNotFound') }
  return {
    isDone: true,
    line: `🔎 ${translate('quickCapture.toastFiltered', { status: statusLabel(status) })}`,
    view: 'list',
    listFilters: { statusFilter: [status], searchTerm: '' },
  }
}
