/*
 * Shows the facts read from a CV, or the state of the reading while there are none to show. The
 * outer component draws the frame and the inner one picks between waiting, failure and the facts.
 * Lists that may be absent default to empty ones, so the drawing code needs no further checks.
 */
import { FileSearch } from 'lucide-react'
import type { FaktyCv } from '@/core/records/recruitment'
import { Banner } from '@/ui/Banner'
import { Spinner } from '@/ui/Spinner'
import { useText } from '@/ui/useText'
import { CandidateFact, CardPart } from './CardPart'

/**
 * The values are full text keys, so they need the translator without a section prefix.
 */
const bledyOdczytuCv: Record<string, string> = {
  brak_klucza: 'sek.PanelRekrutacja.uslugaOdczytuNieJestSkonfigurowana',
  wylaczone: 'sek.PanelRekrutacja.inteligencjaKelvoJestWylaczonaWUstawieni2',
  plik_nieczytelny: 'sek.PanelRekrutacja.plikJestNieczytelny',
  usluga: 'sek.PanelRekrutacja.uslugaOdczytuNieOdpowiada',
  brak_cv: 'sek.PanelRekrutacja.brakPlikuCv',
}

/** What the CV says; never what it is worth. */
export function FaktyZCv({ facts }: { facts: FaktyCv | undefined }) {
  const { t } = useText('sek.PanelRekrutacja')
  // Without a record of a reading there is no section at all, not an empty one.
  if (!facts) return null
  return (
    <CardPart icon={FileSearch} title={t('zCvOdczytalaInteligencjaKelvo')}>
      <FactsOrState facts={facts} />
    </CardPart>
  )
}

function FactsOrState({ facts }: { facts: FaktyCv }) {
  const { t } = useText('sek.PanelRekrutacja')
  const { t: full } = useText()
  const { stan, kod = '', praca = [], branze = [], certyfikaty = [] } = facts
  // Waiting in line and being read look the same to the user.
  if (stan === 'czeka' || stan === 'czytam') {
    return (
      <p role="status" className="flex items-center gap-2 text-sm text-muted">
        <Spinner /> {t('czytamCvToPotrwaChwile')}
      </p>
    )
  }
  if (stan === 'blad') {
    // Asking for an own property keeps a code such as "constructor" from finding something
    // inherited by the object. A code not in the table is shown as it stands.
    const a = Object.hasOwn(bledyOdczytuCv, kod) ? full(bledyOdczytuCv[kod]) : kod
    return <Banner tone="warning">{t('nieUdaloSieOdczytacCvOtworz', { a })}</Banner>
  }

  const notGiven = <span className="text-faint">{t('niePodano')}</span>
  // These rows are always drawn: an absent value and an empty joined list both become the "not
  // given" mark.
  const rows: [label: string, value: string | undefined][] = [
    [t('branze'), branze.join(', ')],
    [t('coSprzedawalA'), facts.sprzedawal],
    [t('rejestrAgentowLicencje'), facts.rejestr],
    [t('wyksztalcenie'), facts.wyksztalcenie],
    [t('jezyki'), facts.jezyki],
    [t('prawoJazdy'), facts.prawoJazdy],
  ]
  // Work history and certificates, unlike the rows, vanish when empty. Within a job the period and
  // the company are optional, and their punctuation goes with them: without a period there is no
  // leading colon.
  return (
    <>
      {praca.length > 0 && (
        <CandidateFact label={t('doswiadczenie')}>
          <ul className="flex flex-col gap-0.5 font-normal">
            {praca.map(({ okres, stanowisko, firma }, place) => (
              <li key={place}>
                {okres && <span className="text-muted">{`${okres}: `}</span>}
                <b className="font-semibold">{stanowisko}</b>
                {firma && `, ${firma}`}
              </li>
            ))}
          </ul>
        </CandidateFact>
      )}
      <div className="grid grid-cols-2 gap-3">
        {rows.map(([label, value]) => (
          <CandidateFact key={label} label={label}>
            {value || notGiven}
          </CandidateFact>
        ))}
        {certyfikaty.length > 0 && (
          <CandidateFact full label={t('certyfikaty')}>
            {certyfikaty.join(', ')}
          </CandidateFact>
        )}
      </div>
      <p className="caption">{t('tylkoFaktyZDokumentuWedlugCv')}</p>
    </>
  )
}
