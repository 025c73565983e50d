import { MicToggle } from './MicToggle'
import { focusUnreadable } from '../fieldTies'
import { isSendKey } from '../longText'
import { Textarea, type TextareaProps } from '../Textarea'
import type { DictatedText } from './useDictatedText'

interface Props extends Omit<TextareaProps, 'value' | 'onChange' | 'end'> {
  draft: DictatedText
  micLabel?: string
  listeningPlaceholder?: string
  /** Ctrl or Cmd with Enter. */
  onSend?: () => unknown
}

/** The field of a `useDictatedText`. */
export function DictatedTextarea({ draft, micLabel, listeningPlaceholder, placeholder, onSend, ...area }: Props) {
  const { text, type, voice } = draft

  return (
    <div className="min-w-0">
      <div className="dictation-field">
        <Textarea
          {...area}
          autoGrow
          value={text}
          placeholder={(voice.isListening && listeningPlaceholder) || placeholder}
          onChange={type}
          onKeyDown={
            onSend &&
            ((event) => {
              if (isSendKey(event) && !focusUnreadable(event.currentTarget)) onSend()
            })
          }
        />
        <MicToggle voice={voice} size="sm" label={micLabel} />
      </div>
      {voice.interimText && <p className="mt-1 text-sm text-muted italic">{voice.interimText}</p>}
    </div>
  )
}
