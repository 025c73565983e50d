// Fills the form of a new lead from one dictated description of the client.
import { parseAiJson } from '@/core/ai/aiText'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import type { NewLeadForm } from '@/leads/emptyForms'
import { applyParsedLead, describesSomebody, withTyped } from '@/leads/forms/fillNewLead'
import { callAiGateway } from '@/platform/aiGateway'
import { AiRefusal } from '@/platform/aiRefusal'
import type { Latest } from '@/ui/useLive'
import { leadAutofillPrompt } from './prompts/leadAutofillPrompt'

interface Deps {
  /**
   * The form as it was when the call began. `withTyped` gets it together with the form as it is
   * once the answer has come.
   */
  newLead: NewLeadForm
  /** As "Anuluj" has left it. */
  givenUpLead: NewLeadForm | null
  setAiToast: SetToast
  setNewLead: (change: (form: NewLeadForm) => NewLeadForm) => void
  setGivenUpLead: (form: null) => void
}

/**
 * Both limits apply to the trimmed length: 3 characters are told as too short, 4 as not
 * understood, and 5 are the first to reach the model.
 */
const shortestUtterance = 4
const shortestDescription = 5

/** Gives the reason when nothing of the description has reached the form, which then shows it. */
export async function onVoiceAutofill(
  { newLead, givenUpLead, setAiToast, setNewLead, setGivenUpLead }: Deps,
  description: string,
  whileShown: Latest,
): Promise<string> {
  const { length } = description.trim()
  const notUnderstood = translate('app.toastAiNotUnderstood')
  if (length < shortestDescription) {
    setAiToast(length < shortestUtterance ? translate('app.toastTooShort') : notUnderstood)
    // The toast has already told the person, so no reason is handed to the form, though nothing
    // was filled in.
    return ''
  }

  setAiToast(translate('app.toastAiKeywords'))
  try {
    const answer = await whileShown(parseVoiceToLead(description))
    if (describesSomebody(answer)) {
      // The change is a function because the person may have typed while the model worked: `form`
      // is then the current state, not the one this call started with.
      setNewLead((form) => withTyped(applyParsedLead(form, answer, givenUpLead), form, newLead))
      // Cleared only after a fill, so a failed attempt leaves the given-up form for the next
      // description.
      setGivenUpLead(null)
      setAiToast(translate('app.toastAiFilled'))
      return ''
    }
  } catch (error) {
    // A refusal brings its own notice, which is returned instead of the general message. Other
    // errors are logged and end like an answer that describes nobody.
    if (error instanceof AiRefusal) return error.notice
    console.error('Błąd AI:', error)
  }
  setAiToast(notUnderstood)
  return notUnderstood
}

/**
 * An empty answer skips the parser and goes back as it is. The caller awaits this inside its
 * `try`, so a parser that throws ends in the not-understood message.
 */
async function parseVoiceToLead(description: string): Promise<unknown> {
  const answer = await callAiGateway(leadAutofillPrompt(description), { expectJson: true })
  return answer && parseAiJson(answer)
}
