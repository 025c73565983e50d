/*
 * A palette button that opens a popover above it with one round swatch for each entry of
 * noteColors. The parent owns the choice: value comes in as a colour id, and a click hands the new
 * id out through onChange and then closes the popover.
 */
import { Check, Palette } from 'lucide-react'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { Popover } from '@/ui/Popover'
import { useText } from '@/ui/useText'
import { noteColor, noteColors } from './noteTools'

export function NotePalette({ value, onChange }: { value: string; onChange: (colorId: string) => void }) {
  const { t } = useText()
  // The swatches are compared with this entry by identity, so the ring and the tick show only when
  // noteColor returns one of the very objects in noteColors.
  const chosen = noteColor(value)

  return (
    <Popover side="top" trigger={<IconButton label={t('app.tooltipChangeColor')} icon={Palette} />}>
      {(close) => (
        <div data-zostaw-mikrofon className="grid grid-cols-5 gap-2">
          {noteColors.map((color) => (
            <button
              key={color.id}
              type="button"
              title={t(color.nameKey)}
              aria-label={t(color.nameKey)}
              aria-pressed={color === chosen}
              className={classes(
                'grid size-8 place-items-center rounded-full border touch:size-11',
                color.card,
                color === chosen && `ring-2 ${color.ring}`,
              )}
              onClick={() => {
                onChange(color.id)
                close()
              }}
            >
              {color === chosen && <Check size={14} />}
            </button>
          ))}
        </div>
      )}
    </Popover>
  )
}
