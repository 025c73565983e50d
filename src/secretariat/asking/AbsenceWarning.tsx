import type { Absence } from '@/core/records/office'
import type { Delegation } from '@/core/records/secretariat'
import { translateStoredValue } from '@/core/texts/text'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'
import { absenceReturnNote, findAbsenceOn, findUpcomingAbsence } from '../agendas'

interface Props {
  boss: Pick<Delegation, 'bossEmail' | 'bossName'>
  absences: readonly Absence[]
  /** An order can wait, and needs no advice where to turn. */
  ofOrder?: boolean
}

const daysAhead = 5

/** Whoever is away, or soon will be, gives no quick answer. */
export function AbsenceWarning({ boss, absences, ofOrder = false }: Props) {
  const { t } = useText('sek.RequestToBossModal')
  const kto = boss.bossName || boss.bossEmail
  const today = findAbsenceOn(absences, boss.bossEmail)
  const coming = today || ofOrder ? null : findUpcomingAbsence(absences, boss.bossEmail, daysAhead)

  if (coming) {
    const rodzaj = translateStoredValue(coming.kind, { male: true })
    return <Banner tone="info">{t('wkrotceNieobecny', { kto, rodzaj, od: coming.from })}</Banner>
  }
  if (!today) return null
  const { kind, to, note, substituteName } = today
  const rodzaj = translateStoredValue(kind, { male: true })
  return (
    <Banner tone="warning" title={t('nieobecnyDo', { kto, rodzaj, do: to, powrot: absenceReturnNote(today) })}>
      {note && <q className="block">{note}</q>}
      {substituteName ? (
        <>
          {t('naCzasNieobecnosciZastepuje')} <b>{substituteName}</b>
          {!ofOrder && `, ${t('wyslijSpraweDoTejOsoby')}`}
        </>
      ) : (
        !ofOrder && t('niktGoNieZastepujePrzySprawie')
      )}
    </Banner>
  )
}
