import { Send } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import type { Nastroj, PodsumowanieTygodnia } from '@/core/records/team'
import { db } from '@/platform/database'
import { Button } from '@/ui/Button'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Segments } from '@/ui/Segments'
import { StoredFields } from '@/ui/StoredFields'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { MoodBadge } from '../people/MoodBadge'
import { type AboutAgent, wyslijPodsumowanie } from '../people/teamRecords'
import { toldByToast } from '../people/toldByToast'
import { etykietaNastroju, nastroje } from './moods'

interface Props {
  agent: AboutAgent
  /** The week whose summary is due. */
  due: string
  /** Those already sent of the last weeks. */
  summaries: readonly Stored<PodsumowanieTygodnia>[]
}

interface Draft {
  /** Of the day on which it was begun: on Friday the next week is due. */
  week: string
  nastroj: Nastroj | null
  blokuje: string
  potrzebuje: string
}

const longestAnswer = 1000

/** One question at first; the others come once it is answered. */
export function WeekForm({ agent, due, summaries }: Props) {
  const { t } = useText('sek.TydzienAgenta')
  const { t: common } = useText('common')
  const [draft, setDraft] = useDraft<Draft | null>(null, '', null)
  const week = draft?.week ?? due
  const summary = summaries.find(({ tydzien }) => tydzien === week)
  const number = week.slice(-2)

  if (summary && !draft) {
    return (
      <p className="flex flex-wrap items-center gap-2 text-sm text-soft">
        {t('wyslane', { a: number })}
        <MoodBadge nastroj={summary.nastroj} />
        <Button
          size="sm"
          onClick={() =>
            setDraft({
              week,
              nastroj: summary.nastroj ?? null,
              blokuje: summary.blokuje ?? '',
              potrzebuje: summary.potrzebuje ?? '',
            })
          }
        >
          {t('popraw')}
        </Button>
      </p>
    )
  }

  const { nastroj, blokuje, potrzebuje } = draft ?? { nastroj: null, blokuje: '', potrzebuje: '' }
  const change = (part: Partial<Draft>) => setDraft({ week, nastroj, blokuje, potrzebuje, ...part })

  async function send() {
    if (!nastroj) return
    // Of a summary that was sent from another office, only the words change.
    const about = { ...agent, orgId: summary?.orgId ?? agent.orgId }
    const content = { nastroj, blokuje: blokuje.trim(), potrzebuje: potrzebuje.trim() }
    if (await toldByToast(wyslijPodsumowanie(db, about, week, content), t('podsumowanieWyslane'))) setDraft(null)
  }

  return (
    <StoredFields className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-x-4 gap-y-2">
        <p className="text-sm font-medium">{t('jakMinalTydzien', { a: number })}</p>
        <Segments
          label={t('jakMinalTydzien', { a: number })}
          options={nastroje.map((mood) => ({ value: mood, label: etykietaNastroju(mood) }))}
          value={nastroj}
          onChange={(mood) => change({ nastroj: mood })}
        />
      </div>
      {draft && (
        <>
          <div className="grid gap-3 @2xl/area:grid-cols-2">
            <PoleTekstowe
              etykieta={t('coCieBlokuje')}
              wiersze={2}
              maxLength={longestAnswer}
              value={blokuje}
              onChange={(text) => change({ blokuje: text })}
            />
            <PoleTekstowe
              etykieta={t('czegoPotrzebujesz')}
              wiersze={2}
              maxLength={longestAnswer}
              value={potrzebuje}
              onChange={(text) => change({ potrzebuje: text })}
            />
          </div>
          <div className="flex flex-wrap gap-2">
            <Button variant="primary" icon={Send} disabled={!nastroj} onClick={send}>
              {t('wyslijMenadzerowi')}
            </Button>
            <Button variant="ghost" onClick={() => setDraft(null)}>
              {common('cancel')}
            </Button>
          </div>
        </>
      )}
    </StoredFields>
  )
}
