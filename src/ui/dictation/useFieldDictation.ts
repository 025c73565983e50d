import { appendDictation, normalizeDictation, type TrybDyktowania } from '@/core/ai/dictatedText'
import { useVoiceRecognition, type VoiceRecognition } from './useVoiceRecognition'

export interface FieldDictation {
  /** Receives each spoken fragment, shaped for `tryb`. */
  onTekst?: (text: string) => void
  /** The field's state setter, used in place of `onTekst`: the fragment is appended for you. */
  ustaw?: (update: (previous: string) => string) => void
  tryb?: TrybDyktowania
  /** The field's length limit, for `ustaw`. */
  max?: number
}

export function useFieldDictation({ onTekst, ustaw, tryb, max }: FieldDictation): VoiceRecognition {
  return useVoiceRecognition({
    onText(spoken) {
      if (ustaw) ustaw((previous) => appendDictation(previous, spoken, tryb, max))
      else onTekst?.(normalizeDictation(spoken, tryb))
    },
  })
}
