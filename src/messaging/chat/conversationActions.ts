// What a person does with whole conversations and with his own messages.
import type { RequestConfirm } from '@/ui/confirmRequest'
import { contactAliasKey, toLowerTrimmed } from '@/core/contact/emails'
import { dataPath, messagesCollection, userPath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import type { SessionUser } from '@/core/records/user'
import { SUPER_ADMIN_EMAIL } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { db, deleteDocument, updateDocument } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { type Conversations, writeInSlices } from '../chatData'
import { storeChatMessage } from '../storeChatMessage'

export interface ConversationDeps {
  user: SessionUser
  conversations: Conversations
  requestConfirm: RequestConfirm
  setConversation: (id: string) => void
}

type Key = Parameters<typeof translate>[0]

const succeed = (key: Key, values?: Parameters<typeof translate>[1]) =>
  setAiToast({ type: 'success', message: translate(key, values) })

/** Whether it was done. A failure is reported. */
async function attempt(action: () => Promise<unknown>, logAs: string, failure: Key): Promise<boolean> {
  try {
    await action()
    return true
  } catch (error) {
    console.error(logAs, error)
    setAiToast({ type: 'error', message: translate(failure) })
    return false
  }
}

function deleteAll({ conversations }: ConversationDeps, ids: readonly string[]): Promise<void> {
  const messages = ids.flatMap((id) => conversations.get(id) ?? [])
  return writeInSlices(db, messages, (batch, { id }) => batch.delete(dataPath(messagesCollection, id)))
}

export function deleteConversations(deps: ConversationDeps, ids: readonly string[], onDone: () => void): void {
  const question = translate('sek.Messenger.czyNaPewnoChceszUsunacI', { length: ids.length })
  async function run() {
    const failure = 'sek.Messenger.bladPodczasUsuwaniaIUkrywania'
    if (!(await attempt(() => deleteAll(deps, ids), 'Błąd Level 1:', failure))) return
    onDone()
    succeed('sek.Messenger.zaznaczoneRozmowyZostalyUsunieteIUkryte')
  }
  deps.requestConfirm(question, run, 'danger')
}

export function clearHistory(deps: ConversationDeps, id: string): void {
  async function run() {
    const failure = 'sek.Messenger.bladPodczasCzyszczeniaHistorii'
    const isDone = await attempt(() => deleteAll(deps, [id]), 'Błąd Level 2:', failure)
    if (isDone) succeed('sek.Messenger.historiaRozmowyWyczyszczonaKontaktPozost')
  }
  deps.requestConfirm(translate('sek.Messenger.wyczyscicHistorieTejRozmowyKontaktPozost'), run, 'danger')
}

export function deleteMessage({ requestConfirm }: ConversationDeps, id: string): void {
  const remove = () => deleteDocument(db, dataPath(messagesCollection, id))
  requestConfirm(
    translate('sek.Messenger.czyNaPewnoUsunacTeWiadomosc'),
    () => attempt(() => remove().catch(remove), '[Messenger] usuwanie:', 'sek.App.operacjaNiePowiodlaSie'),
    'danger',
  )
}

export async function rename({ user }: ConversationDeps, id: string, name: string): Promise<boolean> {
  const write = () => updateDocument(db, userPath(user.uid), [[['aliases', contactAliasKey(id)], name]])
  const isDone = await attempt(write, '[Messenger] alias:', 'sek.Messenger.bladZapisuAliasu')
  if (isDone) succeed('sek.Messenger.zmienionoNazweNa', { p0: name })
  return isDone
}

/** From the automatic help desk to its owner. */
export async function escalateToAdvisor({ user, setConversation }: ConversationDeps): Promise<void> {
  const write = () =>
    storeChatMessage({
      text: 'Dzień dobry, potrzebuję porozmawiać z doradcą.',
      senderEmail: user.email,
      senderName: nazwaLubEmail(user),
      recipientEmail: toLowerTrimmed(SUPER_ADMIN_EMAIL),
      read: false,
      orgId: officeIdOf(user),
    })
  if (!(await attempt(write, 'Błąd eskalacji:', 'sek.Messenger.nieUdaloSiePrzekazacRozmowy'))) return
  setConversation(toLowerTrimmed(SUPER_ADMIN_EMAIL))
  succeed('sek.Messenger.polaczonoZDoradcaMozeszKontynuowacRozmow')
}

export function endGuestChat({ user, requestConfirm }: ConversationDeps, id: string): void {
  const write = () =>
    storeChatMessage({
      text: '[CHAT_ENDED] Dziękujemy za rozmowę! Cieszymy się, że mogliśmy pomóc. Jeśli pojawią się kolejne pytania, jesteśmy tu dla Ciebie. Życzymy miłego dnia! 😊',
      senderEmail: user.email,
      senderName: 'KELVO',
      recipientEmail: id,
      guestId: id.toUpperCase(),
      isBot: true,
      read: true,
    })
  requestConfirm(translate('sek.Messenger.zakonczycTeRozmoweIWyslacGosciowi'), async () => {
    const failure = 'sek.Messenger.nieUdaloSieZakonczycRozmowy'
    const isDone = await attempt(write, 'Błąd kończenia rozmowy:', failure)
    if (isDone) succeed('sek.Messenger.rozmowaZakonczonaGoscOtrzymalPodsumowani')
  })
}
