/*
 * Shows a candidate's history with the newest entry on top, below a field for a new note that can
 * be typed or dictated. The note's text and its saving belong to the parent: this component passes
 * changes up and decides only when sending is allowed. An older single note, if the record has
 * one, is shown at the end.
 */
import { History, Send } from 'lucide-react'
import type { KeyboardEvent } from 'react'
import type { Kandydat } from '@/core/records/recruitment'
import { longestNote } from '@/core/recruitment/limits'
import { dataGodzinaPl } from '@/core/time/formatDates'
import { mergeDictatedText } from '@/core/ai/dictatedText'
import { DictationField } from '@/ui/dictation/DictationField'
import { IconButton } from '@/ui/IconButton'
import { Textarea } from '@/ui/Textarea'
import { useText } from '@/ui/useText'
import { CardPart } from './CardPart'

/**
 * Bounds the list on the page; the older entries beyond it are not shown.
 */
const mostShown = 80

interface Props {
  candidate: Kandydat
  note: string
  setNote: (note: string) => void
  busy: boolean
  onSave: () => void
}

export function CandidateTimeline({ candidate: { historia = [], notatka }, note, setNote, busy, onSave }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const prompt = t('dodajNotatkeAlboPodyktujJaMikrofonem')
  // A note of spaces alone counts as blank and blocks both ways of sending.
  const isBlank = !note.trim()

  function sendByEnter(event: KeyboardEvent) {
    // Shift+Enter passes through and starts a new line.
    if (event.key !== 'Enter' || event.shiftKey) return
    // Comes before the check below, so that Enter adds no line break even when the note is blank
    // or still being saved.
    event.preventDefault()
    if (!isBlank && !busy) onSave()
  }

  // Dictated text is cut by hand because maxLength limits typing, not values set by code. The keys
  // count from the oldest entry: with 5 entries the newest has key 5, and a sixth gets 6 while the
  // others keep theirs. toReversed makes a copy, so the record's own array stays in order.
  return (
    <CardPart icon={History} title={t('osCzasu')}>
      <div className="flex items-end gap-2">
        <DictationField
          className="flex-1"
          onTekst={(spoken) => setNote(mergeDictatedText(note, spoken).slice(0, longestNote))}
        >
          <Textarea
            rows={2}
            maxLength={longestNote}
            aria-label={prompt}
            placeholder={prompt}
            value={note}
            onChange={setNote}
            onKeyDown={sendByEnter}
          />
        </DictationField>
        <IconButton
          label={t('dodajNotatke')}
          icon={Send}
          variant="primary"
          disabled={isBlank || busy}
          onClick={onSave}
        />
      </div>
      <ol className="flex flex-col gap-2.5">
        {historia
          .toReversed()
          .slice(0, mostShown)
          .map(({ kiedy, kto, co }, place) => (
            <li key={historia.length - place} className="border-l-2 pl-2.5">
              <p className="text-sm wrap-anywhere whitespace-pre-line">{co}</p>
              <p className="caption">{[dataGodzinaPl(kiedy), kto].filter(Boolean).join(' · ')}</p>
            </li>
          ))}
      </ol>
      {notatka && (
        <p className="text-sm whitespace-pre-line">
          <b className="font-semibold">{t('notatkaWczesniejsza')}</b> {notatka}
        </p>
      )}
    </CardPart>
  )
}
