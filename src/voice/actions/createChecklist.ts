import { translate } from '@/core/text'
import { splitListText } from '@/core/textTools'
import { addPersonalNote } from './addPersonalNote'
import type { Intent } from './batch'

const genericTitle = /^(checklista?)?$/i
const listIntroduction = /^.*?(?:list|lijst|elenco)[^:]*:/is

export const createChecklist: Intent = async (batch, { title: given = '', content, listItems = [] }) => {
  const title = genericTitle.test(given) ? translate('quickCapture.defaultChecklistTitle') : given
  const sources = [listItems, itemsIn(content), itemsIn(batch.utterance.replace(listIntroduction, ''))]
  const items = sources.find((found) => found.length > 0) ?? []
  await addPersonalNote(batch, { title, content: '', isChecklist: true }, items)
  const line = `✅ ${translate('quickCapture.toastChecklist', { count: items.length, title })}`
  return { isDone: true, line, view: 'notes' }
}

function itemsIn(text: string | undefined): string[] {
  return splitListText(text, { keepRepeats: true }).filter((item) => item.length > 1)
}
