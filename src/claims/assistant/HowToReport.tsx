import { TriangleAlert } from 'lucide-react'
import { rodzajSzkody } from '@/core/claims/claimKinds'
import { etykietaDokumentu, opisKroku } from '@/core/claims/claimWording'
import { httpLink } from '@/core/texts/links'
import type { ClaimKindId } from '@/core/records/claim'
import { withColon } from '@/core/texts/text'
import { uwagaInnegoWydania, uwagiWykrywacza } from '@/terms/detectorWording'
import { dzienWydania, type WczytaneOwu } from '@/terms/policyTerms'
import type { InformacjeZgloszenia } from '@/terms/reportingRules'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'
import { ListaWpisowOwu } from './ListaWpisowOwu'

/** In the order in which they are shown. */
const parts = [
  ['sposob', 'szkody.pomocnik.sposob'],
  ['kontakt', 'szkody.pomocnik.kontakt'],
  ['centrumAlarmowe', 'szkody.pomocnik.centrum'],
  ['obowiazki', 'szkody.pomocnik.obowiazki'],
  ['skutek', 'szkody.pomocnik.skutekOwu'],
  ['dokumenty', 'szkody.pomocnik.dokumenty'],
] as const

interface Props {
  terms: WczytaneOwu
  information: InformacjeZgloszenia | null
  /** The policy has another edition of them, so its days and duties are not known. */
  isOtherEdition: boolean
  /** The last day to report; empty when it cannot be told. */
  reportBy: string
}

/** What the terms say of reporting. */
export function HowToReport({ terms, information, isOtherEdition, reportBy }: Props) {
  const { t } = useText()
  const owuUrl = httpLink(terms.produkt?.owuUrl)
  const { uwaga, zmienne } = uwagaInnegoWydania(dzienWydania(terms.dane))

  return (
    <>
      {terms.stan !== 'ok' && (
        <Banner>
          {t(terms.stan === 'brak_produktu' ? 'szkody.pomocnik.brakProduktu' : 'szkody.pomocnik.niezweryfikowane')}{' '}
          {owuUrl && (
            <a href={owuUrl} target="_blank" rel="noopener noreferrer" className="link">
              {t('szkody.pomocnik.otworzOwu')}
            </a>
          )}
        </Banner>
      )}
      {isOtherEdition && <Banner tone="warning">{t(uwagiWykrywacza[uwaga], zmienne)}</Banner>}
      {information?.termin && (
        <Banner
          tone="warning"
          icon={TriangleAlert}
          title={reportBy ? t('szkody.pomocnik.zglosDo', { data: reportBy }) : t('szkody.pomocnik.terminZOwu')}
        >
          <ListaWpisowOwu lista={information.terminy} owuUrl={owuUrl} />
        </Banner>
      )}
      {parts.map(
        ([field, titleKey]) =>
          !!information?.[field].length && (
            <div key={field}>
              <h4 className="caption">{t(titleKey)}</h4>
              <ListaWpisowOwu lista={information[field]} owuUrl={owuUrl} />
            </div>
          ),
      )}
    </>
  )
}

interface UsualStepsProps extends Pick<Props, 'information'> {
  kind: ClaimKindId
}

/** What such a claim takes, where the terms say nothing of it. */
export function UsualSteps({ kind, information }: UsualStepsProps) {
  const { t } = useText()
  const { kroki, dokumenty } = rodzajSzkody(kind)
  return (
    <>
      {!information?.obowiazki.length && (
        <div>
          <h4 className="caption">{t('szkody.pomocnik.ogolneKroki')}</h4>
          <ul className="list-disc pl-5">
            {kroki.map((step) => (
              <li key={step}>{t(opisKroku(step) ?? step)}</li>
            ))}
          </ul>
          <p className="caption mt-1">{t('szkody.pomocnik.ogolneUwaga')}</p>
        </div>
      )}
      {!information?.dokumenty.length && (
        <p>
          {withColon(t('szkody.braki.tytul'))} {dokumenty.map((id) => t(etykietaDokumentu(id))).join(', ')}
        </p>
      )}
    </>
  )
}
