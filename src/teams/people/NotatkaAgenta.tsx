import { Lock } from 'lucide-react'
import { managerNotesCollection } from '@/core/paths'
import type { NotatkaMenadzera } from '@/core/records/team'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { LoadFailed } from '@/ui/LoadFailed'
import { Skeleton } from '@/ui/Skeleton'
import { useDocument } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { limits } from './teamRecords'

interface Props {
  agentUid: string
  /** Null until the note is being changed. */
  draft: string | null
  setDraft: (text: string | null) => void
  onSave: (text: string) => Promise<boolean>
}

/** What managers note about the person. He never reads it. */
export function NotatkaAgenta({ agentUid, draft, setDraft, onSave }: Props) {
  const { t } = useText()
  const note = useDocument<NotatkaMenadzera>([managerNotesCollection, agentUid])
  const text = draft ?? note.record?.tekst ?? ''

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
            value={text}
            onChange={setDraft}
          />
          <Button
            variant="primary"
            className="self-start"
            disabled={draft === null}
            onClick={async () => (await onSave(text)) && setDraft(null)}
          >
            {t('common.save')}
          </Button>
        </div>
      )}
    </Card>
  )
}
