import { translate } from '@/core/texts/text'
import { splitListText } from '@/core/texts/textTools'
import { changesFacts, titleFor } from '../notes/noteText'
import { addPersonalNote } from './addPersonalNote'
import type { Intent } from './batch'

const genericTitle = /^(checklista?)?$/i
const listIntroduction = /^.*?(?:list|lijst|elenco)[^:]*:/is

export const createChecklist: Intent = async (batch, { title: given = '', content, listItems = [] }) => {
  const { utterance, isOneOfMany } = batch
  const usualTitle = translate('quickCapture.defaultChecklistTitle')
  const title = genericTitle.test(given) ? usualTitle : titleFor(utterance, given, usualTitle)
  const said = itemsIn(utterance.replace(listIntroduction, ''))
  const isEnumerated = !isOneOfMany && listIntroduction.test(utterance)
  const isAsSaid = (items: string[]) =>
    !changesFacts(items.join(', '), utterance) && !(isEnumerated && items.length < said.length)
  const items = [listItems, itemsIn(content)].find((found) => found.length > 0 && isAsSaid(found)) ?? said
  await addPersonalNote(batch, { title, content: '', isChecklist: true }, items)
  const line = `✅ ${translate('quickCapture.toastChecklist', { count: items.length, title })}`
  return { isDone: true, line, view: 'notes' }
}

function itemsIn(text: string | undefined): string[] {
  return splitListText(text, { keepRepeats: true }).filter((item) => item.length > 1)
}
