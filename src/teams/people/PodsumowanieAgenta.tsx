import type { Stored } from '@/core/database/documents'
import type { PodsumowanieTygodnia } from '@/core/records/team'
import { dataPl } from '@/core/time/formatDates'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'
import { MoodBadge } from './MoodBadge'
import { limits } from './teamRecords'

interface Props {
  podsumowanie: Stored<PodsumowanieTygodnia> | undefined
  /** Null until the answer is being changed. */
  draft: string | null
  setDraft: (text: string | null) => void
  onReply: (text: string) => Promise<boolean>
  onForTalk: (isWanted: boolean) => void
}

/** What the person wrote about his last week, and the manager's answer. */
export function PodsumowanieAgenta({ podsumowanie, draft, setDraft, onReply, onForTalk }: Props) {
  const { t } = useText('sek.PanelLudzie')
  if (!podsumowanie) {
    return (
      <Card title={t('podsumowanieTygodnia')}>
        <p className="text-sm text-muted">{t('jeszczeBezPodsumowania')}</p>
      </Card>
    )
  }

  const { tydzien, nastroj, odpowiedz, doRozmowy } = podsumowanie
  const reply = draft ?? odpowiedz?.tekst ?? ''
  return (
    <Card
      title={t('podsumowanieTygodniaNr', { a: tydzien.slice(-2) })}
      badge={<MoodBadge nastroj={nastroj} />}
      actions={<Switch label={t('doRozmowy')} checked={!!doRozmowy} onChange={onForTalk} />}
    >
      <div className="flex flex-col gap-4">
        <SummaryText podsumowanie={podsumowanie} />
        <PoleTekstowe
          etykieta={t('twojaOdpowiedz')}
          hint={odpowiedz && draft === null ? t('odpowiedzianoDnia', { a: dataPl(odpowiedz.kiedy) }) : undefined}
          wiersze={2}
          maxLength={limits.odpowiedz}
          value={reply}
          onChange={setDraft}
        />
        <Button
          saves
          className="self-start"
          disabled={draft === null || !draft.trim()}
          onClick={async () => (await onReply(reply.trim())) && setDraft(null)}
        >
          {t('odpowiedz')}
        </Button>
      </div>
    </Card>
  )
}

/** Nothing, where the person wrote nothing. */
export function SummaryText({ podsumowanie }: { podsumowanie: PodsumowanieTygodnia }) {
  const { t } = useText('sek.PanelLudzie')
  const parts = [
    [t('coBlokuje'), podsumowanie.blokuje],
    [t('czegoPotrzebuje'), podsumowanie.potrzebuje],
  ]
  if (!parts.some(([, text]) => text?.trim())) return null
  return (
    <dl className="flex flex-col gap-2 text-sm">
      {parts.map(
        ([label, text]) =>
          text?.trim() && (
            <div key={label}>
              <dt className="caption">{label}</dt>
              <dd className="wrap-break-word whitespace-pre-line">{text}</dd>
            </div>
          ),
      )}
    </dl>
  )
}
