import { useRef } from 'react'
import { mergeDictatedText } from '@/core/ai/dictatedText'
import { MicToggle } from './MicToggle'
import { useNewest } from '../useNewest'
import { useText } from '../useText'
import { useVoiceRecognition } from './useVoiceRecognition'

interface Props {
  /** Receives the whole dictation at its end, from which the form fills its fields. */
  onParse: (text: string) => void
  busy?: boolean
  title?: string
  size?: 'sm' | 'md'
  className?: string
}

/** The dictation button of a form that reads a whole sentence by itself. */
export function VoiceField({ onParse, title, ...button }: Props) {
  const { t } = useText('sek.VoiceField')
  const collected = useRef('')
  const parse = useNewest(onParse)

  const voice = useVoiceRecognition({
    onStart() {
      collected.current = ''
    },
    onText(text) {
      collected.current = mergeDictatedText(collected.current, text)
    },
    async onStop(lastWords) {
      await lastWords
      const whole = collected.current
      collected.current = ''
      if (whole) parse.current(whole)
    },
  })

  const name = title ?? t('podyktuj')
  return <MicToggle {...button} voice={voice} label={t('systemSamWypelniPola', { title: name })} />
}
