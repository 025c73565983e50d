import { Combobox as Base } from '@base-ui/react/combobox'
import { ChevronDown, Search, X } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import { dopasujOpcjeDoTekstu, filtrujOpcje } from '@/ui/nameSearch'
import { classes } from './classes'
import { DictationField } from './dictation/DictationField'
import { useInputTies } from './fieldTies'
import type { Icon } from './icon'
import { IconButton } from './IconButton'
import type { Option } from './option'
import { OptionRow } from './OptionRow'
import { floating } from './placement'
import { Spinner } from './Spinner'
import type { InputSize } from './TextInput'
import { useText } from './useText'

export interface ComboboxOption extends Option {
  /** Other names under which it is found. */
  search?: string
  /** The caption over it and its neighbours of the same group. */
  group?: string
}

interface Props {
  options: readonly ComboboxOption[]
  /** The value of the chosen option; empty for none. */
  value: string | null | undefined
  onChange: (value: string) => void
  /** The caller searches: it gets the typed text and hands back the options that fit. */
  onSearch?: (text: string) => void
  /** What the field shows for the value, where that is not the option's label. */
  valueLabel?: string
  /** What is typed counts as the value, and the options only suggest. */
  allowCustom?: boolean
  /** Offers a last row that takes the typed text in place of an option. */
  onCustom?: (text: string) => void
  /** With a microphone: the option that was named is chosen, else what was said is searched for. */
  dictated?: boolean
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

/** No option can have it: records hold no such character. */
const customValue = '\u0000'
const longestDictated = 120

interface OptionGroup {
  value: string
  items: ComboboxOption[]
}

function inGroups(options: readonly ComboboxOption[]): OptionGroup[] {
  const groups: OptionGroup[] = []
  for (const option of options) {
    const caption = option.group ?? ''
    if (groups.at(-1)?.value === caption) groups.at(-1)?.items.push(option)
    else groups.push({ value: caption, items: [option] })
  }
  return groups
}

const shortestBeginning = 3

/** A choice among many, found by typing. */
export function Combobox(props: Props) {
  const {
    options,
    value,
    onChange,
    onSearch,
    allowCustom,
    onCustom,
    loading,
    disabled,
    limit = 50,
    icon: Leading = Search,
  } = props
  const { t } = useText()
  const ties = useInputTies(props.invalid)
  const input = useRef<HTMLInputElement>(null)
  const [isOpen, setOpen] = useState(false)
  const [typed, setTyped] = useState<string | null>(null)
  const [lastPicked, setLastPicked] = useState<Option | null>(null)

  const chosen = options.find((option) => option.value === value) ?? (lastPicked?.value === value ? lastPicked : null)
  const chosenLabel = value ? (props.valueLabel ?? chosen?.label ?? (allowCustom ? value : '')) : ''
  const found = onSearch || !typed ? options : filtrujOpcje(options, typed)
  const shown = found.slice(0, limit)
  const custom = typed?.trim() ?? ''
  const named = shown.find(({ label }) => label.toLowerCase() === custom.toLowerCase())
  const customRow = { value: customValue, label: t('szkody.sprzedaz.uzyjWpisanego', { tekst: custom }) }
  const rows: ComboboxOption[] = onCustom && custom && !named ? [...shown, customRow] : shown

  function search(text: string) {
    setTyped(text)
    onSearch?.(text)
  }

  function type(text: string, change: Base.Root.ChangeEventDetails) {
    if (change.reason !== 'input-change') return
    search(text)
    if (allowCustom) onChange(text)
  }

  function choose(option: Option) {
    if (option.value === customValue) return onCustom?.(custom)
    setLastPicked(option)
    onChange(option.value)
  }

  function pick(option: Option | null, change: Base.Root.ChangeEventDetails) {
    if (option) return choose(option)
    // Base UI empties the field on Escape; here that key belongs to the window around it.
    change.cancel()
    change.allowPropagation()
  }

  function endSearch() {
    if (typed) onSearch?.('')
    setTyped(null)
  }

  /**
   * Whoever fills in a form goes on with Tab. The beginning of a name is no name: the one option that it fits is meant,
   * and of several none. "OC" is a name, though "Ochrona" begins so. A word that only looks for another option leaves the
   * chosen one alone, but not a text of one's own.
   */
  function leave() {
    if (onCustom && custom) {
      const isNew = found.length === 0 || (!chosen && custom.length < shortestBeginning)
      const meant = named ?? (!chosen && !isNew && found.length === 1 ? found[0] : undefined)
      if (meant) choose(meant)
      else if (isNew) onCustom(custom)
    } else if (!onSearch && !allowCustom && found.length === 1 && custom.length >= shortestBeginning) {
      choose(found[0])
    }
    endSearch()
  }

  function changeOpen(open: boolean, { reason }: Base.Root.ChangeEventDetails) {
    setOpen(open)
    if (open) return
    if (reason === 'outside-press' || reason === 'focus-out') leave()
    else endSearch()
  }

  function hear(spoken: string) {
    const meant = dopasujOpcjeDoTekstu(options, spoken)
    if (meant) return choose(meant)
    search(spoken.slice(0, longestDictated))
    input.current?.focus()
    setOpen(true)
  }

  const field = (
    <Base.InputGroup data-size={props.size ?? 'lg'} className={classes('input', props.className)}>
      <Leading size={16} className="input-icon" />
      <Base.Input
        {...ties}
        ref={input}
        aria-label={props.label}
        placeholder={props.placeholder}
        onFocus={(event) => event.target.select()}
        onBlur={({ relatedTarget }) => !relatedTarget?.closest('.popup') && leave()}
        // Whoever comes back to a chosen option wants another one.
        onClick={(event) => typed === null && event.currentTarget.select()}
      />
      {loading && <Spinner size={14} className="mr-1 text-muted" />}
      {value && !disabled ? (
        <IconButton
          label={t('common.clear')}
          icon={X}
          size="sm"
          tabIndex={-1}
          className="not-touch:mr-0.75"
          onClick={() => {
            input.current?.focus()
            onChange('')
          }}
        />
      ) : (
        <ChevronDown size={14} className="mr-2.25 text-muted" />
      )}
    </Base.InputGroup>
  )

  return (
    <Base.Root<Option>
      id={ties.id}
      // Chrome keeps the chosen value too.
      autoComplete="off"
      items={inGroups(rows)}
      filter={null}
      value={chosen}
      inputValue={typed ?? chosenLabel}
      isItemEqualToValue={(one, other) => one.value === other.value}
      autoHighlight={!allowCustom}
      disabled={disabled}
      open={isOpen}
      onValueChange={pick}
      onInputValueChange={type}
      onOpenChange={changeOpen}
    >
      {props.dictated ? (
        <DictationField tryb="krotkie" disabled={disabled} onTekst={hear}>
          {field}
        </DictationField>
      ) : (
        field
      )}
      <Base.Portal>
        <Base.Positioner {...floating} align="start">
          <Base.Popup
            className={classes(
              'popup max-h-[min(22rem,var(--available-height))] w-(--anchor-width) min-w-56 p-1',
              allowCustom && 'data-empty:hidden',
            )}
          >
            {shown.length === 0 && (
              <p className="p-2.25 text-sm text-muted">
                {loading ? t('common.loading') : (props.empty ?? t('kit.nothingFound'))}
              </p>
            )}
            <Base.List>
              {(group: OptionGroup, place: number) => (
                <Base.Group key={place} items={group.items}>
                  {group.value && (
                    <Base.GroupLabel className="caption px-2.25 pt-2 pb-1">{group.value}</Base.GroupLabel>
                  )}
                  <Base.Collection>
                    {(option: Option) => (
                      <Base.Item key={option.value} value={option} disabled={option.disabled} className="popup-row">
                        <OptionRow option={option} chosen={option.value === value} />
                      </Base.Item>
                    )}
                  </Base.Collection>
                </Base.Group>
              )}
            </Base.List>
            {found.length > shown.length && (
              <p className="p-2.25 text-sm text-muted">
                {t('szkody.sprzedaz.wiecej', { n: found.length - shown.length })}
              </p>
            )}
          </Base.Popup>
        </Base.Positioner>
      </Base.Portal>
    </Base.Root>
  )
}
