import { Check } from 'lucide-react'
import { etykietaStanuApk, grupaStanuApk, type podsumowanieApk } from '@/core/leads/needsState'
import { dataPL } from '@/core/time/formatDates'
import { needsTone } from '@/leads/needsTone'
import { Badge } from '@/ui/Badge'
import { classes } from '@/ui/classes'
import { ListRow } from '@/ui/ListRow'
import { textTones, type Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'

interface Props {
  agent: ReturnType<typeof podsumowanieApk>['agenci'][number]
  name: string
  isOpen: boolean
  onToggle: () => void
  onOpenClient: (leadId: string) => void
}

/** An agent's row in the report, which opens onto his sales. */
export function NeedsReportAgent({ agent, name, isOpen, onToggle, onOpenClient }: Props) {
  const { t } = useText('sek.Apk')
  const { ok, sprzedaze, brak, procent, klienci } = agent

  return (
    <ListRow
      title={name}
      open={isOpen}
      onClick={onToggle}
      details={
        <div className="border-t">
          {klienci.map(({ lead, stan, dzien }) => (
            <ListRow
              key={lead.id}
              title={lead.name || lead.companyName || t('klient')}
              text={dataPL(dzien)}
              onClick={() => onOpenClient(lead.id)}
            >
              <Badge tone={needsTone(stan)} icon={grupaStanuApk(stan) === 'ok' ? Check : undefined}>
                {etykietaStanuApk(stan)}
              </Badge>
            </ListRow>
          ))}
        </div>
      }
    >
      <span className="num text-sm text-muted">
        {ok}/{sprzedaze}
      </span>
      {brak > 0 && (
        <span className="text-sm text-danger-text">
          {brak} {t('bezApk3')}
        </span>
      )}
      <strong className={classes('num w-11 text-right', textTones[shareTone(procent ?? 0)])}>{procent}%</strong>
    </ListRow>
  )
}

function shareTone(percent: number): Tone {
  if (percent >= 90) return 'success'
  return percent >= 60 ? 'warning' : 'danger'
}
