import { Banner } from '@/ui/Banner'
import { classes } from '@/ui/classes'
import { textTones, type Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import type { EventKind } from './briefingFacts'
import type { BriefingTextKey, MeetingBriefing } from './generateMeetingBriefing'
import { type HealthBand, healthBand } from './leadHealthScore'
import { ScoreDots } from './ScoreDots'

const bands: Record<HealthBand, { labelKey: string; tone: Tone }> = {
  hot: { labelKey: 'meetingBriefing.hot', tone: 'success' },
  warm: { labelKey: 'meetingBriefing.warm', tone: 'warning' },
  cold: { labelKey: 'meetingBriefing.cold', tone: 'danger' },
}

const goals: Record<EventKind, { field: BriefingTextKey; titleKey: string }> = {
  phone: { field: 'call_goal', titleKey: 'meetingBriefing.goalPhone' },
  signing: { field: 'last_minute_risk', titleKey: 'meetingBriefing.goalSigning' },
  offer: { field: 'offer_focus', titleKey: 'meetingBriefing.goalOffer' },
  meeting: { field: 'meeting_goal', titleKey: 'meetingBriefing.goalMeeting' },
}

/** What an agent reads in the car park: how warm the client is, why, and what to aim for. */
export function BriefingSummaryCard({ briefing }: { briefing: MeetingBriefing }) {
  const { t } = useText()
  const { labelKey, tone } = bands[healthBand(briefing._healthScore)]
  const { field, titleKey } = goals[briefing._eventType]
  const goal = briefing[field] ?? briefing.call_goal ?? briefing.meeting_goal ?? briefing.offer_focus

  return (
    <section className="panel space-y-3 p-4 wrap-break-word">
      <div className={classes('flex items-center gap-2 text-sm font-semibold', textTones[tone])}>
        <h3 className="flex-1">{t('meetingBriefing.kelvoSays')}</h3>
        <ScoreDots score={briefing._healthScore} tone={tone} />
        <span className="num">
          {briefing._healthScore}/10 · {t(labelKey)}
        </span>
      </div>
      {briefing.trainer_assessment && <p>{briefing.trainer_assessment}</p>}
      {briefing.pattern_alert && (
        <Banner tone="danger" title={t('meetingBriefing.warning')}>
          {briefing.pattern_alert}
        </Banner>
      )}
      {goal && (
        <div className="border-t pt-3">
          <h3 className="caption">{t(titleKey)}</h3>
          <p className="mt-0.5 font-semibold">{goal}</p>
        </div>
      )}
    </section>
  )
}
