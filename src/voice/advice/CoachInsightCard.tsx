import { ChevronDown, Zap } from 'lucide-react'
import { useState } from 'react'
import type { Lead } from '@/core/records/lead'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { StatusBadge } from '@/ui/StatusBadge'
import { softTones, type Tone, toneColor } from '@/ui/tones'
import { useText } from '@/ui/useText'
import type { LeadInsight } from './generateDailyCoach'
import { type HealthBand, healthBand } from './leadHealthScore'
import { coachTagOf } from './coachTags'
import { ScoreDots } from './ScoreDots'

const bandTones: Record<HealthBand, Tone> = { hot: 'danger', warm: 'warning', cold: 'neutral' }

interface Props {
  insight: LeadInsight
  place: number
  /** Missing when the client is no longer the agent's. */
  lead?: Lead
  onOpenLead: (lead: Lead) => void
}

export function CoachInsightCard({ insight, place, lead, onOpenLead }: Props) {
  const { t } = useText()
  const [isOpen, setIsOpen] = useState(place === 0)
  const tag = coachTagOf(insight)
  const tone = bandTones[healthBand(insight._score)]

  return (
    <li className="wrap-break-word" style={{ boxShadow: `inset 3px 0 ${toneColor(tag.tone)}` }}>
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
        className="group flex w-full items-start gap-3 px-4 py-3 text-left -outline-offset-2 narrow:gap-2.5 narrow:px-3"
      >
        <span
          className={classes(
            'num grid size-6 flex-none place-items-center rounded-full text-xs font-semibold',
            softTones[tone],
          )}
        >
          {place + 1}
        </span>
        <span className="min-w-0 flex-1">
          <span className="flex min-h-6 flex-wrap items-center gap-x-2">
            <span className="min-w-0 font-semibold">{insight.lead_name ?? lead?.name ?? '–'}</span>
            <Badge tone={tag.tone} icon={tag.icon}>
              {t(tag.labelKey)}
            </Badge>
          </span>
          <span className={classes('text-sm text-muted', isOpen ? 'block' : 'line-clamp-2')}>{insight.why_today}</span>
        </span>
        <span className="flex h-6 flex-none items-center gap-2">
          <ScoreDots score={insight._score} tone={tone} className="narrow:hidden" />
          <span className="num text-sm font-medium">{insight._score}/10</span>
          <ChevronDown className={classes('text-muted transition group-hover:text-text', isOpen && 'rotate-180')} />
        </span>
      </button>
      {isOpen && (
        <div className="animate-appear space-y-2.5 pr-4 pb-3.5 pl-13 narrow:px-3.5">
          {insight.what_happened && <p>{insight.what_happened}</p>}
          {insight.action && (
            <p className="flex gap-2 rounded-md bg-accent-soft px-3 py-2 font-medium">
              <Zap className="mt-0.5 text-accent-text" />
              {insight.action}
            </p>
          )}
          <div className="caption flex flex-wrap items-center gap-x-3 gap-y-2">
            {insight._daysSilent > 0 && <span>{t('dailyCoach.daysSilent', { days: insight._daysSilent })}</span>}
            {lead?.status && <StatusBadge status={lead.status} />}
            {lead?.phone && <span className="num">{formatPhone(lead.phone)}</span>}
            {lead && (
              <Button size="sm" className="narrow:w-full md:ml-auto" onClick={() => onOpenLead(lead)}>
                {t('dailyCoach.openCard')}
              </Button>
            )}
          </div>
        </div>
      )}
    </li>
  )
}
