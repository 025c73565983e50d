import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Rozmowa1na1 } from '@/core/records/team'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { localDateKey } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { DateInput } from '@/ui/DateInput'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { useText } from '@/ui/useText'
import { PointList, withNextListed } from './PointList'
import { limits, pointsToEdit, type TalkContent, type TalkDraft, talkToEdit } from './teamRecords'

interface Props {
  /** Without it a talk is planned. */
  planned: Stored<Rozmowa1na1> | undefined
  /** What the next talk should be about. */
  agenda: readonly string[]
  draft: TalkDraft | null
  setDraft: (draft: TalkDraft | null) => void
  /** Says whether it was saved. */
  onSave: (talk: TalkDraft) => Promise<boolean>
}

/** A talk cannot have been held later than now. */
function heldTime(planned: string, now = new Date()): string {
  const isAhead = (odczytajCzasMs(planned) ?? 0) > now.getTime()
  return isAhead ? `${localDateKey(now)}T${now.toTimeString().slice(0, 5)}` : planned
}

/** A talk without points begins with what it should be about. */
function newDraft(planned: Stored<Rozmowa1na1> | undefined, agenda: readonly string[]): TalkDraft {
  const opened = talkToEdit(planned)
  const proposed = pointsToEdit(agenda.map((tekst) => ({ tekst, zrobione: false })))
  return { id: planned?.id, opened, edited: opened.agenda.length > 0 ? opened : { ...opened, agenda: proposed } }
}

/** The next talk with the person. */
export function RozmowyAgenta({ planned, agenda, draft, setDraft, onSave }: Props) {
  const { t } = useText('sek.PanelLudzie')
  const { t: common } = useText('common')
  const [error, setError] = useState<string>()
  const { edited: talk, ...before } = draft ?? newDraft(planned, agenda)
  const change = (part: Partial<TalkContent>) => setDraft({ ...before, edited: { ...talk, ...part } })

  async function save(status: TalkContent['status']) {
    if (!talk.termin) return setError(t('podajTermin'))
    setError(undefined)
    const termin = status === 'odbyta' ? heldTime(talk.termin) : talk.termin
    const points = (list: TalkContent['agenda']) => withNextListed(list).filter(({ tekst }) => tekst.trim())
    const edited = { ...talk, termin, status, agenda: points(talk.agenda), ustalenia: points(talk.ustalenia) }
    if (await onSave({ ...before, edited })) setDraft(null)
  }

  return (
    <Card title={t(planned ? 'najblizszaRozmowa' : 'zaplanujRozmowe')}>
      <div className="flex flex-col gap-4">
        <Field label={t('termin')} error={error} className="max-w-64">
          <DateInput withTime value={talk.termin} onChange={(termin) => change({ termin })} />
        </Field>
        <PointList
          label={t('planRozmowy')}
          addLabel={t('dodajPunkt')}
          points={talk.agenda}
          onChange={(points) => change({ agenda: points })}
        />
        <PointList
          label={t('ustalenia')}
          addLabel={t('dodajUstalenie')}
          points={talk.ustalenia}
          onChange={(points) => change({ ustalenia: points })}
        />
        <PoleTekstowe
          etykieta={t('notatkaZRozmowy')}
          wiersze={3}
          maxLength={limits.notatkaRozmowy}
          value={talk.notatka}
          onChange={(notatka) => change({ notatka })}
        />
        <div className="flex flex-wrap gap-2">
          <Button variant="primary" onClick={() => save('zaplanowana')}>
            {common('save')}
          </Button>
          <Button saves onClick={() => save('odbyta')}>
            {t('zapiszJakoOdbyta')}
          </Button>
          {planned && (
            <Button saves variant="danger-quiet" onClick={() => save('odwolana')}>
              {t('odwolajRozmowe')}
            </Button>
          )}
        </div>
      </div>
    </Card>
  )
}
