import { Plus, X } from 'lucide-react'
import { useState } from 'react'
import { makeItemId } from '@/core/database/ids'
import type { PunktRozmowy } from '@/core/records/team'
import { withColon } from '@/core/texts/text'
import { Checkbox } from '@/ui/Checkbox'
import { IconButton } from '@/ui/IconButton'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import { limits } from './teamRecords'

type Point = PunktRozmowy & { id: string }

interface Props {
  label: string
  /** For the field that takes the next point. */
  addLabel: string
  points: readonly Point[]
  onChange: (points: Point[]) => void
}

/** Points of a talk: ticked, reworded, taken out and added. */
export function PointList({ label, addLabel, points, onChange }: Props) {
  const { t } = useText()
  const [next, setNext] = useState('')
  const replace = (place: number, point: Partial<PunktRozmowy>) =>
    onChange(points.map((old, index) => (index === place ? { ...old, ...point } : old)))

  function add() {
    if (!next.trim()) return
    onChange([...points, { id: makeItemId(), tekst: next.trim(), zrobione: false }])
    setNext('')
  }

  return (
    <fieldset className="flex min-w-0 flex-col gap-1.5">
      <legend className="mb-1 text-sm font-medium text-soft">{label}</legend>
      {points.map(({ id, tekst, zrobione }, place) => (
        <div key={id} className="flex items-center gap-2">
          <Checkbox
            aria-label={`${withColon(t('sek.PanelLudzie.zrobione'))} ${tekst}`}
            checked={zrobione}
            onChange={(isDone) => replace(place, { zrobione: isDone })}
          />
          <TextInput
            size="md"
            className="flex-1"
            aria-label={`${label} ${place + 1}`}
            maxLength={limits.punkt}
            value={tekst}
            onChange={(text) => replace(place, { tekst: text })}
          />
          <IconButton
            icon={X}
            idle
            label={`${withColon(t('common.delete'))} ${tekst}`}
            onClick={() => onChange(points.filter((_, index) => index !== place))}
          />
        </div>
      ))}
      {points.length < limits.punkty && (
        <TextInput
          size="md"
          aria-label={addLabel}
          placeholder={addLabel}
          maxLength={limits.punkt}
          value={next}
          onChange={setNext}
          onEnter={add}
          onBlur={add}
          end={<IconButton size="sm" icon={Plus} label={t('common.add')} onClick={add} />}
        />
      )}
    </fieldset>
  )
}
