import { Mic, RotateCw, Square } from 'lucide-react'
import type { MouseEvent } from 'react'
import { IconButton, type IconButtonProps } from '../IconButton'
import { useText } from '../useText'
import type { VoiceRecognition } from './useVoiceRecognition'

interface Props extends Partial<Omit<IconButtonProps, 'icon' | 'onClick'>> {
  voice: Pick<VoiceRecognition, 'isListening' | 'isTranscribing' | 'toggle'> & { sendsAgain?: boolean }
  listeningLabel?: string
}

/**
 * The button of every dictation: a microphone, then a red stop sign, then a spinner while the text is written out.
 * After a lost connection it sends the same recording again.
 */
export function MicToggle({ voice, label, listeningLabel, busy, ...button }: Props) {
  const { t } = useText('sek.MicButton')
  const { isListening, isTranscribing, sendsAgain, toggle } = voice
  const RestingIcon = sendsAgain ? RotateCw : Mic

  function currentLabel() {
    if (isTranscribing) return t('przepisujeNagranie')
    if (sendsAgain) return t('wyslijPonownie')
    return isListening ? (listeningLabel ?? t('sluchamKliknijZebySkonczyc')) : (label ?? t('dyktujGlosem'))
  }

  function handleClick(event: MouseEvent) {
    event.stopPropagation()
    toggle()
  }

  return (
    <IconButton
      {...button}
      data-mikrofon
      label={currentLabel()}
      icon={isListening ? Square : RestingIcon}
      pressed={isListening}
      recording={isListening}
      busy={isTranscribing || (busy && !isListening)}
      onClick={handleClick}
    />
  )
}
