import { AlarmClock } from 'lucide-react'
import { isClosed } from '@/core/claims/claimKinds'
import { etykietaTerminu, podstawaTerminu } from '@/core/claims/deadlineWording'
import { warsawToday } from '@/core/time/today'
import { Badge } from '@/ui/Badge'
import { useText } from '@/ui/useText'
import { ZnacznikTerminu } from '@/ui/ZnacznikTerminu'
import { zapiszWyjasnienie } from '../caseServices'
import { CaseDay } from './CaseDay'
import type { CasePart } from './casePart'
import { CaseSection } from './CaseSection'

export function DeadlineClock(part: CasePart) {
  const { t } = useText()
  const { rodzaj, terminy, dataZgloszeniaTU, dataDecyzji } = part.sprawa
  const asksForClarification = part.isEditable && dataZgloszeniaTU && !dataDecyzji

  return (
    <CaseSection icon={AlarmClock} title={t('szkody.terminy.tytul')}>
      {terminy.length === 0 ? (
        <p className="text-sm text-muted">
          {t(isClosed(part.sprawa) ? 'szkody.terminy.zamknieta' : 'szkody.terminy.brak')}
        </p>
      ) : (
        <>
          <ul className="flex flex-col divide-y">
            {terminy.map(({ rodzaj: deadline, data, zamkniety, przesuniety }) => (
              <li key={deadline} className="py-2 first:pt-0">
                <div className="flex flex-wrap items-center gap-x-2.5 gap-y-0.5">
                  <span className="mr-auto">{t(etykietaTerminu(deadline, rodzaj))}</span>
                  {zamkniety ? <Badge>{t('szkody.terminy.zamkniety')}</Badge> : <ZnacznikTerminu data={data} />}
                  <strong className="date font-semibold">{data}</strong>
                </div>
                {przesuniety && <p className="text-sm">{t('szkody.terminy.przesuniety', { data: przesuniety })}</p>}
                <p className="caption">{t(podstawaTerminu(deadline, rodzaj))}</p>
              </li>
            ))}
          </ul>
          <p className="caption">{t('szkody.terminy.prawnik')}</p>
        </>
      )}
      {asksForClarification && (
        <CaseDay
          {...part}
          name="clarified"
          label={t('szkody.sprawa.wyjasnienie')}
          stored={part.sprawa.dataWyjasnienia}
          suggested={warsawToday()}
          action={(day) => zapiszWyjasnienie(part.ctx, part.sprawa, day)}
        />
      )}
    </CaseSection>
  )
}
