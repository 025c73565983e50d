import { Award } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import type { Pochwala } from '@/core/records/team'
import { dataPl } from '@/core/time/formatDates'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'
import { limits } from './teamRecords'

interface Props {
  /** Those already sent; left out where only a new one is written. */
  pochwaly?: readonly Stored<Pochwala>[]
  draft: string
  setDraft: (text: string) => void
  /** Without it none can be sent. */
  onSend?: (text: string) => Promise<boolean>
}

export function PochwalyAgenta({ pochwaly, draft, setDraft, onSend }: Props) {
  const { t } = useText('sek.PanelLudzie')
  return (
    <Card title={t('pochwaly')} text={onSend && t('agentZobaczyPochwale')} icon={Award}>
      {onSend && (
        <div className="flex flex-col gap-3">
          <PoleTekstowe
            podpowiedz={t('zaCoChceszPochwalic')}
            wiersze={2}
            maxLength={limits.pochwala}
            value={draft}
            onChange={setDraft}
          />
          <Button
            saves
            className="self-start"
            disabled={!draft.trim()}
            onClick={async () => (await onSend(draft.trim())) && setDraft('')}
          >
            {t('wyslijPochwale')}
          </Button>
        </div>
      )}
      {pochwaly?.length === 0 && <p className="mt-3 text-sm text-muted first:mt-0">{t('brakPochwal')}</p>}
      <ul className="mt-3 divide-y text-sm first:mt-0 empty:hidden">
        {pochwaly
          ?.toSorted((one, other) => other.utworzono.localeCompare(one.utworzono))
          .map(({ id, tekst, odImie, utworzono, przeczytana }) => (
            <li key={id} className="py-2">
              <p className="wrap-break-word whitespace-pre-line">{tekst}</p>
              <p className="caption mt-0.5 flex flex-wrap items-center gap-2">
                {`${odImie}, ${dataPl(utworzono)}`}
                {przeczytana && <Badge tone="success">{t('przeczytana')}</Badge>}
              </p>
            </li>
          ))}
      </ul>
    </Card>
  )
}
