import { X } from 'lucide-react'
import type { ComponentProps } from 'react'
import { Button } from '@/ui/Button'
import type { Icon } from '@/ui/icon'
import { IconButton } from '@/ui/IconButton'
import { toggled } from '@/ui/option'
import { Popover } from '@/ui/Popover'
import { useText } from '@/ui/useText'
import { TickRow } from './TickRow'

interface Props {
  id?: string
  name: string
  title: string
  icon: Icon
  choices: ({ value: string } & Pick<ComponentProps<typeof TickRow>, 'label' | 'dot'>)[]
  ticked: string[]
  onChange: (ticked: string[]) => void
}

/** The filter by statuses, or by labels: a button that counts its ticks, and the choices under it. */
export function TickFilter({ id, name, title, icon, choices, ticked, onChange }: Props) {
  const { t } = useText()
  const isSet = ticked.length > 0
  const trigger = (
    <Button compact icon={icon} pressed={isSet}>
      {isSet ? `${name} (${ticked.length})` : name}
    </Button>
  )

  return (
    <div id={id} className="flex items-center">
      <Popover flush align="end" title={title} trigger={trigger}>
        {(close) => (
          <>
            {choices.map(({ value, ...choice }) => (
              <TickRow
                key={value}
                {...choice}
                checked={ticked.includes(value)}
                onToggle={() => onChange(toggled(ticked, value))}
              />
            ))}
            {isSet && (
              <Button
                block
                size="sm"
                variant="ghost"
                className="mt-1"
                onClick={() => {
                  onChange([])
                  close()
                }}
              >
                {t('common.clear')}
              </Button>
            )}
          </>
        )}
      </Popover>
      {isSet && (
        <IconButton
          size="sm"
          icon={X}
          label={t('toolbar.clearFilter')}
          className="narrow:hidden"
          onClick={() => onChange([])}
        />
      )}
    </div>
  )
}
