// Fills the form of a new lead from one dictated description of the client.
import { parseAiJson } from '@/core/ai/aiText'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import type { NewLeadForm } from '@/leads/emptyForms'
import { applyParsedLead } from '@/leads/forms/fillNewLead'
import { callAiGateway } from '@/platform/aiGateway'
import { AiRefusal } from '@/platform/aiRefusal'
import { leadAutofillPrompt } from './prompts/leadAutofillPrompt'

interface Deps {
  setAiToast: SetToast
  setNewLead: (change: (form: NewLeadForm) => NewLeadForm) => void
}

const shortestUtterance = 4
const shortestDescription = 5

export async function onVoiceAutofill({ setAiToast, setNewLead }: Deps, description: string): Promise<void> {
  const { length } = description.trim()
  if (length < shortestUtterance) return setAiToast(translate('app.toastTooShort'))
  if (length < shortestDescription) return setAiToast(translate('app.toastAiNotUnderstood'))

  setAiToast(translate('app.toastAiKeywords'))
  try {
    const answer = await parseVoiceToLead(description)
    if (!answer) return setAiToast(translate('app.toastAiNotUnderstood'))
    setNewLead((form) => applyParsedLead(form, answer))
    setAiToast(translate('app.toastAiFilled'))
  } catch (error) {
    if (error instanceof AiRefusal) return
    console.error('Błąd AI:', error)
    setAiToast(translate('app.toastAiNotUnderstood'))
  }
}

async function parseVoiceToLead(description: string): Promise<unknown> {
  const answer = await callAiGateway(leadAutofillPrompt(description), { expectJson: true })
  return answer && parseAiJson(answer)
}
