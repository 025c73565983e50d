import { personLabel } from '@/core/people/people'
import type { Absence } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import { translateStoredValue, withColon } from '@/core/texts/text'
import { absenceReturnNote, findAbsenceOn } from '@/secretariat/agendas'
import { useText } from '@/ui/useText'

interface Props {
  bosses: readonly Delegation[]
  absences: readonly Absence[]
}

export function AwayToday({ bosses, absences }: Props) {
  const { t } = useText()
  const away = bosses.flatMap((boss) => {
    const absence = findAbsenceOn(absences, boss.bossEmail)
    return absence ? [{ ...boss, absence }] : []
  })
  if (away.length === 0) return null

  return (
    <div className="flex flex-wrap items-center gap-1.5">
      <span className="text-sm text-muted">{withColon(t('secretariat.awayToday'))}</span>
      {away.map(({ bossUid, bossName, bossEmail, absence }) => (
        // A badge would cut the name of the substitute on a phone.
        <span
          key={bossUid}
          className="rounded-sm bg-warning-soft px-1.5 py-0.5 text-2xs font-semibold text-warning-text"
        >
          {bossName || personLabel(bossEmail)}: {translateStoredValue(absence.kind, { male: true })},{' '}
          {absenceReturnNote(absence)}
          {absence.substituteName && t('sek.SecretariatView.zastepuje', { substituteName: absence.substituteName })}
        </span>
      ))}
    </div>
  )
}
