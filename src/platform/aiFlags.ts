// This page's copy of the office's AI switches. The server enforces them; the copy keeps a microphone from opening.
import { type AiFunctionKey, isAiFunctionOn, type OrgAiFlags } from '@/core/ai/aiFunctions'
import { translate } from '@/core/texts/text'

type ShowNotice = (text: string) => void

let flags: OrgAiFlags = {}
let showAsToast: ShowNotice | undefined

/** Takes the office's record. Without one, as at sign-out, everything is on. */
export function setAiFlags(office?: OrgAiFlags | null): void {
  flags = { aiEnabled: office?.aiEnabled, aiFunctions: office?.aiFunctions }
}

export function isAiFunctionEnabled(key: AiFunctionKey): boolean {
  return isAiFunctionOn(flags, key)
}

export function isDictationEnabled(): boolean {
  return isAiFunctionEnabled('dyktafon')
}

export function setAiDisabledHandler(handler?: ShowNotice | null): void {
  showAsToast = handler ?? undefined
}

/** A word about the AI or a dictation: through the root's toast, or in an alert while there is no root. */
export function showAiNotice(text: string): void {
  if (showAsToast) showAsToast(text)
  else globalThis.alert?.(text)
}

export function notifyAiDisabled(message?: string): void {
  showAiNotice(message || translate('sek.aiFlags.funkcjaWylaczona'))
}
