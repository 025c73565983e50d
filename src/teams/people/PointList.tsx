import { Plus, X } from 'lucide-react'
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

/** The point in the field for the next one is among the points, so that it is saved and leaving the field moves nothing. */
const nextId = 'next'

export function withNextListed(points: readonly Point[]): Point[] {
  return points.map((point) =>
    point.id === nextId ? { ...point, id: makeItemId(), tekst: point.tekst.trim() } : point,
  )
}

/** Points of a talk: ticked, reworded, taken out and added. */
export function PointList({ label, addLabel, points, onChange }: Props) {
  const { t } = useText()
  const next = points.find(({ id }) => id === nextId)
  const listed = points.filter((point) => point !== next)
  const replace = (point: Point, changed: Partial<PunktRozmowy>) =>
    onChange(points.map((old) => (old === point ? { ...old, ...changed } : old)))

  const type = (tekst: string) => onChange(tekst ? [...listed, { id: nextId, tekst, zrobione: false }] : listed)
  const add = () => next?.tekst.trim() && onChange(withNextListed(points))

  return (
    <fieldset className="flex min-w-0 flex-col gap-1.5">
      <legend className="mb-1 text-sm font-medium text-soft">{label}</legend>
      {listed.map((point, place) => (
        <div key={point.id} className="flex items-center gap-2">
          <Checkbox
            aria-label={`${withColon(t('sek.PanelLudzie.zrobione'))} ${point.tekst}`}
            checked={point.zrobione}
            onChange={(isDone) => replace(point, { zrobione: isDone })}
          />
          <TextInput
            size="md"
            className="flex-1"
            aria-label={`${label} ${place + 1}`}
            maxLength={limits.punkt}
            value={point.tekst}
            onChange={(tekst) => replace(point, { tekst })}
          />
          <IconButton
            icon={X}
            idle
            label={`${withColon(t('common.delete'))} ${point.tekst}`}
            onClick={() => onChange(points.filter((old) => old !== point))}
          />
        </div>
      ))}
      {listed.length < limits.punkty && (
        <TextInput
          size="md"
          aria-label={addLabel}
          placeholder={addLabel}
          maxLength={limits.punkt}
          value={next?.tekst ?? ''}
          onChange={type}
          onEnter={add}
          end={<IconButton size="sm" icon={Plus} label={t('common.add')} onClick={add} />}
        />
      )}
    </fieldset>
  )
}
