import { toLowerTrimmed } from '@/core/contact/emails'
import { bossNames } from '@/core/people/delegationRules'
import type { Delegation } from '@/core/records/secretariat'
import { withColon } from '@/core/texts/text'
import type { AppointmentItem } from '@/secretariat/workQueue'
import { Chip } from '@/ui/Chip'
import { scrollStrip } from '@/ui/scrollStrip'
import { type Tone, toneColor } from '@/ui/tones'
import { useText } from '@/ui/useText'

interface Props {
  bosses: readonly Delegation[]
  /** The whole list, whatever is chosen. */
  toCall: readonly AppointmentItem[]
  toneOf: (bossEmail: string) => Tone
  /** An adviser's e-mail; null for all. */
  value: string | null
  onChange: (bossEmail: string | null) => void
}

/** Narrows the work to one adviser. */
export function BossFilter({ bosses, toCall, toneOf, value, onChange }: Props) {
  const { t } = useText('secretariat')
  const waitingFor = (email: string) =>
    toCall.filter(({ bossEmail }) => toLowerTrimmed(bossEmail) === toLowerTrimmed(email)).length

  const nameOf = bossNames(bosses)

  return (
    <div role="group" aria-label={t('workingFor')} ref={scrollStrip} className="strip items-center gap-2">
      <span className="flex-none text-sm text-muted">{withColon(t('workingFor'))}</span>
      <Chip pressed={!value} count={toCall.length} onClick={() => onChange(null)}>
        {t('allBosses')}
      </Chip>
      {bosses.map(({ bossUid, bossEmail, bossName }) => (
        <Chip
          key={bossUid}
          pressed={value === bossEmail}
          dot={toneColor(toneOf(bossEmail))}
          count={waitingFor(bossEmail)}
          onClick={() => onChange(value === bossEmail ? null : bossEmail)}
        >
          {nameOf({ bossName, bossEmail })}
        </Chip>
      ))}
    </div>
  )
}
