import { addDaysIso } from '@/core/time/days'
import { dataPL } from '@/core/time/formatDates'
import { leadDisplayName } from '@/core/leads/leadNames'
import { translate } from '@/core/text'
import type { Intent } from './batch'
import { addTask } from './createTask'
import { ustalKlientaAkcji } from './ustalKlientaAkcji'

export const followUpLater: Intent = async (batch, payload) => {
  const lead = await ustalKlientaAkcji(batch, payload, { tytul: translate('sek.wykonajAkcjeGlosowe.oKimPrzypomniec') })
  const days = Number.parseInt(payload.days ?? '', 10)
  const date = payload.date || addDaysIso(batch.today, days > 0 ? days : 1)
  const title = lead
    ? translate('quickCapture.followUpTaskTitle', { name: leadDisplayName(lead) })
    : payload.title || batch.utterance
  await addTask(batch, { ...payload, title, date }, lead?.id)
  const line = `⏰ ${translate('quickCapture.toastFollowUp', { date: dataPL(date) })}`
  return { isDone: true, line, ...(lead ? { leadId: lead.id } : { view: 'tasks' }) }
}
