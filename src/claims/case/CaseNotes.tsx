import { HeartPulse } from 'lucide-react'
import { eventInWords } from '@/core/claims/claimWording'
import { formatDateTime } from '@/core/time/formatDates'
import { warsawDate } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { dodajNotatkeSprawy } from '../caseServices'
import type { CasePart } from './casePart'

/** On a personal claim a note lies with the health data. */
export function CaseNotes(part: CasePart) {
  const { t } = useText('szkody')
  const { ctx, sprawa, medyczna, isEditable, seesHealth, drafts, setDraft, dropDraft, isBlocked } = part
  const note = drafts.note ?? ''

  async function add() {
    if (await part.wykonajAkcjeSprawy('notatka', () => dodajNotatkeSprawy(ctx, sprawa, note))) dropDraft('note', note)
  }

  return (
    <>
      {isEditable && (!sprawa.osobowa || seesHealth) && (
        <div className="flex flex-col gap-2 border-t pt-4">
          <PoleTekstowe
            etykieta={t(sprawa.osobowa ? 'sprawa.notatkaMedyczna' : 'sprawa.notatka')}
            wiersze={2}
            value={note}
            onChange={(text) => setDraft('note', text)}
          />
          <Button saves className="self-start" disabled={!note.trim() || isBlocked('notatka')} onClick={add}>
            {t('dodaj')}
          </Button>
        </div>
      )}
      {seesHealth && medyczna && medyczna.notatki.length > 0 && (
        <ul className="flex flex-col gap-2">
          {medyczna.notatki.map(({ id, opis, kiedy }) => (
            <li key={id} className="flex gap-2">
              <HeartPulse className="mt-0.5 text-muted" />
              <p className="min-w-0 flex-1 wrap-anywhere whitespace-pre-line">{opis}</p>
              <span className="caption date">{warsawDate(kiedy)}</span>
            </li>
          ))}
        </ul>
      )}
    </>
  )
}

export function CaseHistory({ sprawa: { rodzaj }, zdarzenia }: CasePart) {
  const { t } = useText()
  if (!zdarzenia) return null

  return (
    <Section title={`${t('szkody.sprawa.os')} (${zdarzenia.length})`} className="border-t border-b-0">
      <ol className="flex flex-col gap-1.5 text-sm">
        {zdarzenia.map((event) => (
          <li key={event.id} className="wrap-anywhere whitespace-pre-line">
            <strong className="num font-semibold">{formatDateTime(event.kiedy)}</strong> ·{' '}
            {eventInWords(event, rodzaj, t)} <span className="text-muted">{event.ktoEmail}</span>
          </li>
        ))}
      </ol>
    </Section>
  )
}
