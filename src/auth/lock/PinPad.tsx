import { Delete } from 'lucide-react'
import { classes } from '@/ui/classes'
import { useText } from '@/ui/useText'

const keyClass =
  'num grid size-15 place-items-center rounded-full bg-surface text-[1.375rem] font-medium ring ring-line transition ' +
  'enabled:hover:bg-fill-strong enabled:active:bg-fill-strong disabled:text-faint'

interface Props {
  takesDigits: boolean
  isEmpty: boolean
  onDigit: (digit: string) => void
  onBackspace: () => void
}

export function PinPad({ takesDigits, isEmpty, onDigit, onBackspace }: Props) {
  const { t } = useText('lock')
  return (
    <div className="grid grid-cols-3 gap-x-5 gap-y-2.5">
      {[...'1234567890'].map((digit) => (
        <button
          key={digit}
          type="button"
          disabled={!takesDigits}
          onClick={() => onDigit(digit)}
          className={classes(keyClass, digit === '0' && 'col-start-2')}
        >
          {digit}
        </button>
      ))}
      <button type="button" aria-label={t('backspace')} disabled={isEmpty} onClick={onBackspace} className={keyClass}>
        <Delete size={18} />
      </button>
    </div>
  )
}
