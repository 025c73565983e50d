import { AlarmClock } from 'lucide-react'
import { isImpossibleDay } from '@/core/claims/claimDeadlines'
import { isClosed } from '@/core/claims/claimKinds'
import { etykietaTerminu, podstawaTerminu } from '@/core/claims/deadlineWording'
import { dzisIso } from '@/core/time/today'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { DateInput } from '@/ui/DateInput'
import { Field } from '@/ui/Field'
import { useText } from '@/ui/useText'
import { ZnacznikTerminu } from '@/ui/ZnacznikTerminu'
import { zapiszWyjasnienie } from '../caseServices'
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
      {asksForClarification && <Clarification {...part} />}
    </CaseSection>
  )
}

function Clarification({ ctx, sprawa, drafts, setDraft, dropDraft, isBlocked, wykonajAkcjeSprawy }: CasePart) {
  const { t } = useText('szkody')
  const day = drafts.clarified ?? (sprawa.dataWyjasnienia || dzisIso())

  const isImpossible = day !== sprawa.dataWyjasnienia && isImpossibleDay(day, sprawa, dzisIso())

  async function save() {
    if (await wykonajAkcjeSprawy('wyj', () => zapiszWyjasnienie(ctx, sprawa, day)))
      dropDraft('clarified', drafts.clarified)
  }
  return (
    <div className="flex flex-wrap items-start gap-2">
      <Field
        label={t('sprawa.wyjasnienie')}
        error={isImpossible && t('sprawa.niemozliwyDzien', { data: sprawa.dataZdarzenia })}
        className="max-w-64 flex-1"
      >
        <DateInput value={day} onChange={(data) => setDraft('clarified', data)} />
      </Field>
      <Button
        saves
        size="lg"
        className="mt-6"
        disabled={day === sprawa.dataWyjasnienia || isImpossible || isBlocked('wyj')}
        onClick={save}
      >
        {t('zapisz')}
      </Button>
    </div>
  )
}
