import { Select as Base } from '@base-ui/react/select'
import { ChevronDown } from 'lucide-react'
import { type KeyboardEvent, useRef } from 'react'
import { foldAccents } from '@/core/texts/foldText'
import { classes } from './classes'
import { useInputTies } from './fieldTies'
import type { Icon } from './icon'
import type { Option, OptionValue } from './option'
import { OptionRow } from './OptionRow'
import { floating } from './placement'
import type { InputSize } from './TextInput'
import { useText } from './useText'

interface Props<Value extends OptionValue> {
  options: readonly Option<Value>[]
  value: Value | '' | null | undefined
  onChange: (value: Value) => void
  /** Shown while the value is none of the options. */
  placeholder?: string
  /** For screen readers. Left out inside a `Field`. */
  label?: string
  icon?: Icon
  /** On phones only the icon shows: for choices in bars. */
  compact?: boolean
  size?: InputSize
  invalid?: boolean
  disabled?: boolean
  className?: string
}

/** After a longer pause a letter begins another word. */
const pauseBetweenWords = 750

export function Select<Value extends OptionValue>(props: Props<Value>) {
  const {
    options,
    value,
    onChange,
    placeholder,
    label,
    icon,
    compact,
    size = 'lg',
    invalid,
    disabled,
    className,
  } = props
  const { t } = useText('kit')
  const ties = useInputTies(invalid)
  const chosen = options.find((option) => option.value === value)
  const Leading = icon ?? chosen?.icon
  const typed = useRef({ text: '', until: 0, from: 0 })

  /**
   * Letters choose in the closed field too. Base UI would miss the first ones of whoever comes by Tab and types at once: it
   * draws the options only after that, and takes the rest of the word for the beginning of another option.
   */
  function chooseByLetters(event: KeyboardEvent & { preventBaseUIHandler?: () => void }) {
    const { key, timeStamp } = event
    if (key.length !== 1 || event.ctrlKey || event.metaKey || event.altKey) return
    const place = options.findIndex((option) => option === chosen)
    const { text, from } = timeStamp < typed.current.until ? typed.current : { text: '', from: place }
    // A blank of its own opens the list.
    if (key === ' ' && !text) return
    event.preventDefault()
    event.preventBaseUIHandler?.()

    const begins = (word: string, after: number) =>
      [...options.slice(after + 1), ...options.slice(0, after + 1)].find(
        (option) => !option.disabled && foldAccents(option.label).startsWith(word),
      )
    const letter = foldAccents(key)
    const whole = begins(text + letter, from)
    // The same letter again leads to the next option that begins with it.
    const isNext = !whole && text === letter
    const meant = isNext ? begins(letter, place) : whole
    typed.current = { text: isNext ? letter : text + letter, until: timeStamp + pauseBetweenWords, from }
    if (meant && meant !== chosen) onChange(meant.value)
  }

  return (
    <Base.Root<Value>
      id={ties.id}
      // Chrome keeps the chosen value too.
      autoComplete="off"
      value={chosen?.value ?? null}
      onValueChange={(next, { reason }) => {
        // When the chosen option goes, Base UI would go back to the value of the first drawing. Only people choose.
        if (next !== null && reason !== 'none') onChange(next)
      }}
      disabled={disabled}
    >
      <Base.Trigger
        {...ties}
        aria-label={label}
        data-size={size}
        onKeyDown={chooseByLetters}
        className={classes(
          'input gap-2 pr-2.25 pl-2.5',
          compact && 'tight:w-8! tight:justify-center tight:px-0 tight:touch:w-11!',
          className,
        )}
      >
        {Leading && <Leading size={16} className="text-muted" />}
        <span className={classes('flex-1 truncate', !chosen && !disabled && 'text-muted', compact && 'tight:sr-only')}>
          {chosen?.label ?? placeholder ?? t('choose')}
        </span>
        <ChevronDown size={14} className={classes('text-muted', compact && 'tight:hidden')} />
      </Base.Trigger>
      <Base.Portal>
        <Base.Positioner {...floating} align="start" alignItemWithTrigger={false}>
          <Base.Popup className="popup max-h-[min(22rem,var(--available-height))] min-w-(--anchor-width) p-1">
            {options.map((option) => (
              <Base.Item
                key={option.value}
                value={option.value}
                label={option.label}
                disabled={option.disabled}
                className="popup-row"
              >
                <OptionRow option={option} chosen={option === chosen} />
              </Base.Item>
            ))}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}
