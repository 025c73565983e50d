import { Combobox as Base } from '@base-ui/react/combobox'
import { ChevronDown, Search, X } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { foldAccents } from '@/core/foldText'
import { classes } from './classes'
import { useInputTies } from './fieldTies'
import type { Icon } from './icon'
import { IconButton } from './IconButton'
import type { Option } from './option'
import { OptionRow } from './OptionRow'
import { floating } from './placement'
import { Spinner } from './Spinner'
import type { InputSize } from './TextInput'
import { useText } from './useText'

interface Props {
  options: readonly Option[]
  /** The value of the chosen option; empty for none. */
  value: string | null | undefined
  onChange: (value: string) => void
  /** The caller searches: it gets the typed text and hands back the options that fit. */
  onSearch?: (text: string) => void
  /** The name of a value that is not among the options. */
  valueLabel?: string
  /** What is typed counts as the value, and the options only suggest. */
  allowCustom?: boolean
  loading?: boolean
  /** Shown when nothing fits. */
  empty?: ReactNode
  /** How many options show at once. */
  limit?: number
  placeholder?: string
  /** For screen readers. Left out inside a `Field`. */
  label?: string
  icon?: Icon
  size?: InputSize
  invalid?: boolean
  disabled?: boolean
  className?: string
}

/** The first options that hold every typed word, whatever the accents. */
function matching(options: readonly Option[], text: string, limit: number): Option[] {
  const words = foldAccents(text).split(/\s+/)
  const found: Option[] = []
  for (const option of options) {
    const searched = foldAccents(`${option.label} ${option.hint ?? ''}`)
    if (words.every((word) => searched.includes(word))) found.push(option)
    if (found.length === limit) break
  }
  return found
}

/** A choice among many, found by typing. */
export function Combobox(props: Props) {
  const {
    options,
    value,
    onChange,
    onSearch,
    allowCustom,
    loading,
    disabled,
    limit = 50,
    icon: Leading = Search,
  } = props
  const { t } = useText()
  const ties = useInputTies(props.invalid)
  const [typed, setTyped] = useState<string | null>(null)
  const [lastPicked, setLastPicked] = useState<Option | null>(null)

  const chosen = options.find((option) => option.value === value) ?? (lastPicked?.value === value ? lastPicked : null)
  const chosenLabel = value ? (chosen?.label ?? props.valueLabel ?? (allowCustom ? value : '')) : ''
  const shown = onSearch || !typed ? options.slice(0, limit) : matching(options, typed, limit)

  function type(text: string, change: Base.Root.ChangeEventDetails) {
    if (change.reason !== 'input-change') return
    setTyped(text)
    onSearch?.(text)
    if (allowCustom || (text === '' && value)) onChange(text)
  }

  function pick(option: Option | null, change: Base.Root.ChangeEventDetails) {
    if (!option) {
      // Base UI empties the field on Escape; here that key belongs to the window around it.
      change.cancel()
      change.allowPropagation()
      return
    }
    setLastPicked(option)
    onChange(option.value)
  }

  function endSearch() {
    if (typed) onSearch?.('')
    setTyped(null)
  }

  return (
    <Base.Root<Option>
      id={ties.id}
      items={shown}
      filter={null}
      value={chosen}
      inputValue={typed ?? chosenLabel}
      isItemEqualToValue={(one, other) => one.value === other.value}
      autoHighlight={!allowCustom}
      disabled={disabled}
      onValueChange={pick}
      onInputValueChange={type}
      onOpenChange={(open) => open || endSearch()}
    >
      <Base.InputGroup data-size={props.size ?? 'lg'} className={classes('input', props.className)}>
        <Leading size={16} className="input-icon" />
        <Base.Input
          {...ties}
          aria-label={props.label}
          placeholder={props.placeholder}
          onFocus={(event) => event.target.select()}
        />
        {loading && <Spinner size={14} className="mr-1 text-muted" />}
        {value && !disabled ? (
          <IconButton
            label={t('common.clear')}
            icon={X}
            size="sm"
            tabIndex={-1}
            className="not-touch:mr-0.75"
            onClick={() => onChange('')}
          />
        ) : (
          <ChevronDown size={14} className="mr-2.25 text-muted" />
        )}
      </Base.InputGroup>
      <Base.Portal>
        <Base.Positioner {...floating} align="start">
          <Base.Popup
            className={classes(
              'popup max-h-[min(22rem,var(--available-height))] w-(--anchor-width) min-w-56 p-1',
              allowCustom && 'data-empty:hidden',
            )}
          >
            <Base.Empty className="text-sm text-muted not-empty:p-2.25">
              {loading ? t('common.loading') : (props.empty ?? t('kit.nothingFound'))}
            </Base.Empty>
            <Base.List>
              {(option: Option) => (
                <Base.Item key={option.value} value={option} disabled={option.disabled} className="popup-row">
                  <OptionRow option={option} chosen={option.value === value} />
                </Base.Item>
              )}
            </Base.List>
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}
