import { Tabs as Base } from '@base-ui/react/tabs'
import { type ReactNode, use, useCallback, useState } from 'react'
import { Badge } from './Badge'
import { classes } from './classes'
import { Count } from './Count'
import { LeaveQuestion } from './LeaveQuestion'
import type { Option, OptionValue } from './option'
import { scrollStrip } from './scrollStrip'
import { DraftCounter, hasUnsavedDraft } from './unsavedDraft'
import { useText } from './useText'

interface Props<Value extends OptionValue> {
  /** For screen readers. */
  label?: string
  options: readonly Option<Value>[]
  value: Value
  onChange: (value: Value) => void
  /** The content of the chosen tab. It can also be drawn anywhere after the tabs. */
  children?: ReactNode
  /** The content is drawn elsewhere on the screen and goes with its tab. */
  contentApart?: boolean
  /** Goes to the strip of tabs. */
  className?: string
}

/** The parts of one thing. Typed text that would go with its tab is marked there, and asked about before. */
export function Tabs<Value extends OptionValue>({
  label,
  options,
  value,
  onChange,
  children,
  contentApart,
  className,
}: Props<Value>) {
  const { t } = useText()
  const [drafts, setDrafts] = useState(0)
  const [wanted, setWanted] = useState<Value | null>(null)
  const countAround = use(DraftCounter)
  const count = useCallback(
    (change: number) => {
      setDrafts((held) => held + change)
      countAround(change)
    },
    [countAround],
  )

  function choose(chosen: Value) {
    if (drafts > 0 || (contentApart && hasUnsavedDraft())) setWanted(chosen)
    else onChange(chosen)
  }

  return (
    <Base.Root value={value} onValueChange={choose} className="min-w-0">
      <Base.List
        ref={scrollStrip}
        aria-label={label}
        className={classes('strip gap-3 shadow-[inset_0_-1px_var(--color-line)]', className)}
      >
        {options.map((option) => (
          <Base.Tab
            key={option.value}
            id={option.id}
            value={option.value}
            disabled={option.disabled}
            title={option.hint}
            className={classes(
              'flex h-9.5 flex-none items-center gap-1.5 border-y-2 border-transparent px-1 text-sm font-medium whitespace-nowrap text-muted',
              '-outline-offset-2 transition-colors hover:text-text aria-selected:border-b-text aria-selected:text-text data-disabled:text-faint touch:h-11',
            )}
          >
            {option.icon && <option.icon size={16} className="@max-md/area:hidden" />}
            {option.label}
            <Count value={option.count} />
            {drafts > 0 && option.value === value && <Badge tone="warning">{t('kit.unsaved')}</Badge>}
          </Base.Tab>
        ))}
      </Base.List>
      {children && (
        <Base.Panel key={value} value={value} tabIndex={-1} className="pt-4 outline-none">
          <DraftCounter value={count}>{children}</DraftCounter>
        </Base.Panel>
      )}
      {wanted !== null && (
        <LeaveQuestion
          onLeave={() => {
            setWanted(null)
            onChange(wanted)
          }}
          onStay={() => setWanted(null)}
        />
      )}
    </Base.Root>
  )
}
