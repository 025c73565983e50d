/*
 * Shows the consents, the date of automatic deletion and the state of the confirmation mail. A
 * record without consents gets a sentence that depends on whether the candidate has been informed
 * by mail.
 */
import { ShieldCheck } from 'lucide-react'
import type { Kandydat } from '@/core/records/recruitment'
import { wentElsewhere } from '@/core/recruitment/confirmation'
import { dataPl } from '@/core/time/formatDates'
import { useText } from '@/ui/useText'
import { CardPart } from './CardPart'
import { StatusPotwierdzenia } from './PotwierdzenieZgloszenia'

/** What the candidate has agreed to, and until when his data stay. */
export function DataNotice({ candidate }: { candidate: Kandydat }) {
  const { zgody, emailPotwierdzenie, usunacPo } = candidate
  const { t } = useText('sek.PanelRekrutacja')
  // A sent mail is not enough: if it went to another address than the candidate's, he does not
  // count as informed. This matters only where zgody is missing.
  const isInformed = emailPotwierdzenie?.stan === 'wyslany' && !wentElsewhere(candidate)
  const yesOrNo = (isSo: boolean) => t(isSo ? 'tak' : 'nie')
  // Both consents are spelled out as yes or no, so a refusal is visible and not just left out. The
  // deletion line appears only when a date is set.
  return (
    <CardPart icon={ShieldCheck} title={t('rodoIEmaile')}>
      <div className="flex flex-col gap-1 text-sm text-soft">
        {zgody ? (
          <>
            <p>{t('zgody', { a: yesOrNo(zgody.rekrutacja), b: dataPl(zgody.kiedy) })}</p>
            <p>{t('zgodaNaPrzyszleRekrutacje', { a: yesOrNo(zgody.przyszle) })}</p>
          </>
        ) : (
          <p>{t(isInformed ? 'wyslany' : 'kandydatDodanyReczniePamietajOPoinformow')}</p>
        )}
        {usunacPo && <p>{t('daneUsunaSieSame', { a: dataPl(usunacPo) })}</p>}
        <StatusPotwierdzenia status={emailPotwierdzenie} />
      </div>
    </CardPart>
  )
}
