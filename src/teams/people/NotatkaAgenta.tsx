import { Lock } from 'lucide-react'
import type { FormDraft } from '@/core/merging/mergeForm'
import { managerNotesCollection } from '@/core/database/paths'
import type { NotatkaMenadzera } from '@/core/records/team'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { useDocument } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { limits, type NoteContent } from './teamRecords'

interface Props {
  agentUid: string
  /** Null until the note is being changed. */
  draft: FormDraft<NoteContent> | null
  setDraft: (draft: FormDraft<NoteContent> | null) => void
  onSave: (draft: FormDraft<NoteContent>) => Promise<boolean>
}

/** What managers note about the person. He never reads it. */
export function NotatkaAgenta({ agentUid, draft, setDraft, onSave }: Props) {
  const { t } = useText()
  const note = useDocument<NotatkaMenadzera>([managerNotesCollection, agentUid])
  const stored = { tekst: note.record?.tekst ?? '' }

  return (
    <Card title={t('sek.PanelLudzie.prywatneNotatki')} text={t('sek.PanelLudzie.notatkiWidzaMenadzerowie')} icon={Lock}>
      {note.loading && <Skeleton />}
      {/* An empty field would be saved over the note that could not be read. */}
      {note.error && <LoadFailed />}
      {!note.loading && !note.error && (
        <div className="flex flex-col gap-3">
          <PoleTekstowe
            podpowiedz={t('sek.PanelLudzie.coWartoZapamietac')}
            wiersze={6}
            maxLength={limits.notatka}
            value={(draft?.edited ?? stored).tekst}
            onChange={(tekst) => setDraft({ opened: draft?.opened ?? stored, edited: { tekst } })}
          />
          <Button
            variant="primary"
            className="self-start"
            disabled={draft === null}
            onClick={async () => draft && (await onSave(draft)) && setDraft(null)}
          >
            {t('common.save')}
          </Button>
        </div>
      )}
    </Card>
  )
}
