import { MicToggle } from './MicToggle'
import { type FieldDictation, useFieldDictation } from './useFieldDictation'

interface Props extends FieldDictation {
  maly?: boolean
  className?: string
}

/** The microphone of one field, for a place where `DictationField` does not fit. */
export function MicButton({ maly, className, ...field }: Props) {
  const voice = useFieldDictation(field)
  return <MicToggle voice={voice} size={maly ? 'sm' : 'md'} className={className} />
}
