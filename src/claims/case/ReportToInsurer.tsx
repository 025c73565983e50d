import { isImpossibleReport } from '@/core/claims/claimDeadlines'
import { slowoRodzaju } from '@/core/claims/claimWording'
import { warsawToday } from '@/core/time/today'
import { Button } from '@/ui/Button'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'
import { zapiszZgloszenieDoTU } from '../caseServices'
import { ReportDateField } from '../ReportDateField'
import type { CasePart, ReportDraft } from './casePart'
import { CaseSection } from './CaseSection'

export function ReportToInsurer(part: CasePart) {
  const { t } = useText()
  const { ctx, sprawa, isEditable, drafts, setDraft, dropDraft, isBlocked, wykonajAkcjeSprawy } = part
  if (!isEditable) return null

  const { dataZdarzenia, numerSzkodyTU, dataZgloszeniaTU, kanalZgloszenia } = sprawa
  const stored = { numer: numerSzkodyTU, data: dataZgloszeniaTU || warsawToday(), kanal: kanalZgloszenia }
  if (dataZgloszeniaTU && numerSzkodyTU && !drafts.report) {
    return (
      <CaseSection title={t('szkody.sprawa.zglosDoTU')}>
        <p className="num flex flex-wrap items-center gap-x-2 wrap-anywhere">
          {[numerSzkodyTU, dataZgloszeniaTU, kanalZgloszenia].filter(Boolean).join(' · ')}
          <Button size="sm" variant="ghost" onClick={() => setDraft('report', {})}>
            {t('szkody.popraw')}
          </Button>
        </p>
      </CaseSection>
    )
  }
  const draft = { ...stored, ...drafts.report }
  const isImpossible = isImpossibleReport({ dataZdarzenia, dataZgloszeniaTU: draft.data }, warsawToday())
  const change = (values: Partial<ReportDraft>) => setDraft('report', { ...drafts.report, ...values })

  async function save() {
    const action = () => zapiszZgloszenieDoTU(ctx, sprawa, drafts.report ?? {})
    const isOfToday = !dataZgloszeniaTU && (!draft.data || draft.data === warsawToday())
    const success = t(isOfToday ? 'szkody.sprawa.zapisanoZgloszenie' : 'szkody.zapisano')
    if (await wykonajAkcjeSprawy('tu', action, success)) dropDraft('report', drafts.report)
  }

  return (
    <CaseSection title={t('szkody.sprawa.zglosDoTU')}>
      <div className="grid gap-3 md:grid-cols-3">
        <PoleTekstowe
          etykieta={t(slowoRodzaju('numer', sprawa.rodzaj))}
          tryb="kod"
          max={60}
          value={draft.numer}
          onChange={(numer) => change({ numer })}
        />
        <ReportDateField
          eventDate={dataZdarzenia}
          hint={dataZgloszeniaTU && t('szkody.sprawa.mylnaData')}
          value={draft.data}
          onChange={(data) => change({ data })}
        />
        <PoleTekstowe
          etykieta={t('szkody.sprawa.kanal')}
          tryb="krotkie"
          max={60}
          value={draft.kanal}
          onChange={(kanal) => change({ kanal })}
        />
      </div>
      <Button variant="primary" className="self-start" disabled={isBlocked('tu') || isImpossible} onClick={save}>
        {t('szkody.zapisz')}
      </Button>
      <p className="caption">{t('szkody.kreator.nicNieWychodzi')}</p>
    </CaseSection>
  )
}
