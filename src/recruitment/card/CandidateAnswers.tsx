/*
 * Shows a candidate's answers as labelled facts, in one of two forms chosen by how the record came
 * about. A hand-made entry gets just the city and the source, while an application gets the full
 * set with the message. Stored answer codes are turned into labels through the shared answer
 * lists, and gaps are filled with one common "not given" mark.
 */
import type { Kandydat } from '@/core/records/recruitment'
import {
  doswiadczenieKandydata,
  etykietaOdpowiedzi,
  isLinkedInProfile,
  odpowiedziRejestru,
  produktySprzedawane,
} from '@/core/recruitment/answers'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'
import { nazwaZrodla } from '../sources'
import { CandidateFact, CardPart } from './CardPart'

/** What the candidate has said of himself; for one whom the office added, what it noted then. */
export function CandidateAnswers({ candidate }: { candidate: Kandydat }) {
  const { t } = useText('sek.PanelRekrutacja')
  const { miasto, zrodlo, zrodloWpisu, mozliwyDuplikat, linkedin, wiadomosc, sprzedawal = [] } = candidate
  const notGiven = <span className="text-faint">{t('niePodano')}</span>

  // The questions of the form were never put to this person, so showing them all as not given
  // would mislead.
  if (zrodloWpisu === 'reczne') {
    // With nothing noted, the whole part disappears, heading included.
    if (!miasto && !zrodlo && !mozliwyDuplikat) return null
    return (
      <CardPart title={t('daneKandydata')}>
        <div className="grid grid-cols-2 gap-3">
          <CandidateFact label={t('miasto2')}>{miasto || notGiven}</CandidateFact>
          <CandidateFact label={t('skad')}>{zrodlo ? nazwaZrodla(zrodlo) : notGiven}</CandidateFact>
        </div>
        {mozliwyDuplikat && <Banner tone="warning">{t('taOsobaJestJuzWRekrutacji')}</Banner>}
      </CardPart>
    )
  }

  // No products give an empty string, which then falls back to the "not given" mark.
  const sold = sprzedawal.map((code) => etykietaOdpowiedzi(produktySprzedawane, code)).join(', ')
  // The link is drawn only when isLinkedInProfile accepts the text, because it goes into href as
  // the candidate gave it. The duplicate banner also differs from the one above: here the person
  // applied earlier, there he is already in recruitment.
  return (
    <CardPart title={t('odpowiedziKandydata')}>
      <div className="grid grid-cols-2 gap-3">
        <CandidateFact label={t('doswiadczenieWSprzedazy')}>
          {etykietaOdpowiedzi(doswiadczenieKandydata, candidate.doswiadczenie) || notGiven}
        </CandidateFact>
        <CandidateFact label={t('wpisDoRejestruAgentow')}>
          {etykietaOdpowiedzi(odpowiedziRejestru, candidate.rejestr) || notGiven}
        </CandidateFact>
        <CandidateFact full label={t('coSprzedawalA')}>
          {sold || notGiven}
        </CandidateFact>
        <CandidateFact label={t('miasto2')}>{miasto || notGiven}</CandidateFact>
        {isLinkedInProfile(linkedin) && (
          <CandidateFact label={t('linkedin')}>
            <a href={linkedin} target="_blank" rel="noopener noreferrer nofollow" className="link">
              {t('otworzProfil')}
            </a>
          </CandidateFact>
        )}
      </div>
      {wiadomosc && <p className="rounded-lg bg-fill p-3 whitespace-pre-line wrap-anywhere">{wiadomosc}</p>}
      {mozliwyDuplikat && <Banner tone="warning">{t('taOsobaZglaszalaSieJuzWczesniej')}</Banner>}
    </CardPart>
  )
}
