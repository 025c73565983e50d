// The help desk's automatic answer. The asker's own page asks the model and stores what it says.
import { aiLanguageRule, aiModels } from '@/core/ai/aiText'
import { saidWords } from '@/core/ai/personalData'
import { statusProgressWeights } from '@/core/leads/leadVocabulary'
import { hasAi, supportAddress } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { aiAnswerText, postAi } from '@/platform/aiGateway'
import { wyslijAlarm } from '@/platform/orgChat'
import { assistantKnowledgePrompt, transferTag } from '@/voice/knowledge/assistantKnowledge'
import { storeChatMessage } from './storeChatMessage'

/**
 * Built once, when the module loads, as one line for the prompt: weights of 10 and -5 would read
 * "A 10 pkt, B -5 pkt".
 */
const pointsPerStatus = Object.entries(statusProgressWeights)
  .map(([status, points]) => `${status} ${points} pkt`)
  .join(', ')

/**
 * The question passes through saidWords before it is set between quotation marks. The tag the
 * model is told to append is the same constant that the answer is searched for, so the two cannot
 * drift apart.
 */
function promptFor(question: string): string {
  return `${assistantKnowledgePrompt()}

DODATKOWA WIEDZA O SEKRETNYM SCORINGU (Odpowiadaj o tym tylko jak ktoś pyta):
Zmiana statusu ustawia wynik klienta na: ${pointsPerStatus}. Liczba ujemna odejmuje punkty.
Status Niestandardowy nie zmienia wyniku.

Pytanie od użytkownika:
"${saidWords(question)}"

INSTRUKCJA SYSTEMOWA KRYTYCZNA:
Jeśli użytkownik prosi o rozmowę z człowiekiem, doradcą, administratorem lub jest zdenerwowany i ewidentnie nie potrafisz mu pomóc, MUSISZ na samym końcu swojej odpowiedzi dopisać dokładnie ten kod: ${transferTag}
Odpowiedz krótko i profesjonalnie, że wzywasz pomoc, a na końcu doklej tag.${aiLanguageRule()}`
}

/** Whoever asks for a human gets the answer without the tag, and the administrators an alarm. */
export async function handleAISupportResponse(question: string, orgId: string, asker: string): Promise<void> {
  const { answer } = await postAi({
    provider: 'anthropic',
    model: aiModels.fast,
    geminiPayload: { contents: [{ parts: [{ text: promptFor(question) }] }] },
  })
  // A blank answer counts as none, and the asker gets a ready sentence instead: one for a model
  // that gave nothing, another for an installation without AI. Neither case leaves the question
  // unanswered.
  const text =
    aiAnswerText(answer).trim() ||
    translate(hasAi ? 'sek.Messenger.pomocChwilowoBezWiedzy' : 'sek.Messenger.pomocBezAi')
  // Stored as an ordinary message from the support address to the asker, so it appears in the same
  // conversation.
  await storeChatMessage({
    text: text.replace(transferTag, '').trim(),
    senderEmail: supportAddress,
    senderName: 'KELVO AI (Pomoc Techniczna)',
    recipientEmail: asker,
    read: false,
    orgId,
  })
  // Looks at the text as the model gave it, since the stored copy has lost the tag. The alarm
  // carries the asker's question, not the answer, and goes out only after the answer has been
  // stored.
  if (text.includes(transferTag)) await wyslijAlarm('bot', { tekst: question })
}
