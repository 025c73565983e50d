import { Check, ChevronDown, ChevronUp } from 'lucide-react'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { type LanguageCode, languageOf, supportedLanguages } from '@/core/texts/languages'
import { setLanguage } from '@/platform/language'
import { Button } from './Button'
import { Chip } from './Chip'
import { classes } from './classes'
import { Flag } from './flags'
import { useEscape } from './useEscape'
import { useText } from './useText'

/** "mini" opens upwards, for the menu's foot; "compact" downwards, for the sign-in screen. */
export function LanguageSwitcher({ variant = 'pills' }: { variant?: 'pills' | 'mini' | 'compact' }) {
  const { t, language } = useText('kit')
  if (variant !== 'pills') return <LanguageMenu compact={variant === 'compact'} />

  return (
    <div role="group" aria-label={t('language')} className="flex flex-wrap justify-center gap-2">
      {supportedLanguages.map(({ code, name, flag }) => (
        <Chip key={code} title={name} pressed={code === language} onClick={() => void setLanguage(code)}>
          <Flag country={flag} />
          {name}
        </Chip>
      ))}
    </div>
  )
}

function walkRows(event: KeyboardEvent) {
  if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return
  event.preventDefault()
  const row = event.currentTarget
  const next = event.key === 'ArrowDown' ? row.nextElementSibling : row.previousElementSibling
  if (next instanceof HTMLElement) next.focus()
}

// Not a `Menu`: its positioning code alone would take a fifth of what the sign-in screen may weigh.
function LanguageMenu({ compact }: { compact: boolean }) {
  const { t, language } = useText('kit')
  const [open, setOpen] = useState(false)
  const frame = useRef<HTMLDivElement>(null)
  const trigger = useRef<HTMLButtonElement>(null)
  const current = languageOf(language)

  function close() {
    setOpen(false)
    trigger.current?.focus()
  }

  function choose(code: LanguageCode) {
    void setLanguage(code)
    close()
  }

  useEscape(close, open)
  useEffect(() => {
    if (!open) return
    frame.current?.querySelector<HTMLElement>('[aria-checked="true"]')?.focus()
    const closeFromOutside = ({ target }: Event) => {
      if (target instanceof Node && !frame.current?.contains(target)) setOpen(false)
    }
    const listening = new AbortController()
    for (const name of ['pointerdown', 'focusin'])
      document.addEventListener(name, closeFromOutside, { signal: listening.signal })
    return () => listening.abort()
  }, [open])

  return (
    <div ref={frame} className="relative w-fit">
      <Button
        ref={trigger}
        variant="ghost"
        size={compact ? 'md' : 'sm'}
        title={current.name}
        iconEnd={open ? ChevronUp : ChevronDown}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <Flag country={current.flag} />
        {compact ? current.code.toUpperCase() : current.name}
      </Button>
      {open && (
        <div
          role="menu"
          aria-label={t('language')}
          className={classes(
            'popup absolute z-popover min-w-44 animate-appear p-1',
            compact ? 'top-full right-0 mt-1 max-h-80' : 'bottom-full left-0 mb-1 max-h-[70dvh]',
          )}
        >
          {supportedLanguages.map(({ code, name, flag }) => (
            <button
              key={code}
              type="button"
              role="menuitemradio"
              aria-checked={code === language}
              tabIndex={-1}
              onClick={() => choose(code)}
              onKeyDown={walkRows}
              className="popup-row hover:bg-fill-strong aria-checked:font-semibold"
            >
              <Flag country={flag} />
              <span className="flex-1">{name}</span>
              {code === language && <Check className="text-accent-text" />}
            </button>
          ))}
        </div>
      )}
    </div>
  )
}
