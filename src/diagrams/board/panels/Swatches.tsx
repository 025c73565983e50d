/*
 * Shows a set of colours as buttons, one of which can be picked. It keeps no state of its own: a
 * button counts as pressed when its colour equals `value`, and a click hands the colour to
 * `onChange`. The mark therefore moves once the caller passes the new value back.
 */
import { classes } from '@/ui/classes'
import { noFill, noStroke } from '../model/presets'

interface Props {
  label: string
  colors: readonly { value: string; label: string }[]
  value: string
  onChange: (color: string) => void
}

const hatched = 'bg-[repeating-linear-gradient(45deg,transparent_0_3px,var(--color-line-field)_3px_4px)]'

export function Swatches({ label, colors, value, onChange }: Props) {
  return (
    <div role="group" aria-label={label} className="flex flex-wrap gap-1.5">
      {colors.map((color) => {
        // These two values stand for the absence of paint, so there is no background to set; the
        // hatching shows instead.
        const isNone = color.value === noStroke || color.value === noFill
        return (
          <button
            key={color.value}
            type="button"
            title={color.label}
            aria-label={color.label}
            aria-pressed={color.value === value}
            style={isNone ? undefined : { backgroundColor: color.value }}
            className={classes(
              'size-6 rounded-md border border-line-strong touch:size-11',
              'aria-pressed:outline-2 aria-pressed:outline-offset-1 aria-pressed:outline-accent',
              isNone && hatched,
            )}
            onClick={() => onChange(color.value)}
          />
        )
      })}
    </div>
  )
}
