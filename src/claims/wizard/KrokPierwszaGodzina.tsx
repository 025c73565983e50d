import { AlarmClock } from 'lucide-react'
import { krokiPrzewodnika, wymaganeDokumenty } from '@/core/claims/caseRecord'
import { wyliczTerminySprawy } from '@/core/claims/claimDeadlines'
import { etykietaDokumentu, slowoRodzaju } from '@/core/claims/claimWording'
import { etykietaTerminu } from '@/core/claims/deadlineWording'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { FormGrid } from '@/ui/FormGrid'
import { useText } from '@/ui/useText'
import { ReportDateField } from '../ReportDateField'
import { stepText } from '../stepText'
import { TermsQuote } from '../TermsQuote'
import type { WizardStep } from './wizardStep'

/** What to do at once, and by when the insurer has to answer. */
export function KrokPierwszaGodzina({ draft, change, facts }: WizardStep) {
  const { t } = useText()
  const { zgloszenie, dataZdarzenia } = draft
  const rodzaj = facts.rodzaj || 'inne'
  const deadlines = wyliczTerminySprawy({
    dataZdarzenia,
    dataZgloszeniaTU: zgloszenie.data,
    dniNaZgloszenie: facts.dniNaZgloszenie,
    ocKomunikacyjne: facts.ocKomunikacyjne,
  })

  return (
    <>
      {facts.osobowa && !draft.zgoda.jest && draft.opis.trim() !== '' && (
        <Banner tone="warning">{t('szkody.zgoda.bezZgody')}</Banner>
      )}
      <section className="flex flex-col gap-2">
        <h3 className="font-semibold">{t('szkody.przewodnik.tytul')}</h3>
        <ol className="flex list-decimal flex-col gap-1 pl-5">
          {krokiPrzewodnika(rodzaj, facts.obowiazki).map((step) => (
            <li key={step.id} className={step.zrodlo === 'owu' ? 'font-semibold' : ''}>
              {stepText(step, t)}
              {step.cytat && (
                <div className="font-normal">
                  <TermsQuote cytat={step.cytat} />
                </div>
              )}
            </li>
          ))}
        </ol>
      </section>
      <section className="flex flex-col gap-2">
        <h3 className="font-semibold">{t('szkody.braki.tytul')}</h3>
        <ul className="flex flex-wrap gap-1.5">
          {wymaganeDokumenty(rodzaj).map(({ id }) => (
            <li key={id} className="max-w-full">
              <Badge wraps>{t(etykietaDokumentu(id))}</Badge>
            </li>
          ))}
        </ul>
      </section>
      <section className="flex flex-col gap-3 rounded-lg bg-fill px-3.5 py-3">
        <h3 className="font-semibold">{t('szkody.kreator.juzZgloszone')}</h3>
        <FormGrid>
          <PoleTekstowe
            etykieta={t(slowoRodzaju('numer', rodzaj))}
            tryb="kod"
            max={60}
            value={zgloszenie.numer}
            onChange={(numer) => change({ zgloszenie: { ...zgloszenie, numer } })}
          />
          <ReportDateField
            eventDate={dataZdarzenia}
            value={zgloszenie.data}
            onChange={(data) => change({ zgloszenie: { ...zgloszenie, data } })}
          />
        </FormGrid>
      </section>
      <section className="flex flex-col gap-2">
        <h3 className="flex items-center gap-2 font-semibold">
          <AlarmClock className="text-muted" />
          {t('szkody.terminy.tytul')}
        </h3>
        {deadlines.length === 0 && <p className="text-sm text-muted">{t('szkody.terminy.brak')}</p>}
        <ul className="flex flex-col gap-1 empty:hidden">
          {deadlines.map((deadline) => (
            <li key={deadline.id} className="flex justify-between gap-3">
              {t(etykietaTerminu(deadline.rodzaj, rodzaj))}
              <strong className="date font-semibold">{deadline.data}</strong>
            </li>
          ))}
        </ul>
        <p className="caption">{t('szkody.terminy.prawnik')}</p>
      </section>
    </>
  )
}
