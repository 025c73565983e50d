/*
 * Draws one candidate as a card: name, days in the stage, offer, town, experience and a row of
 * badges. Waiting time comes from the board's rules in candidateBoard, and onboarding and mail
 * status from candidateSummaries. The card has no behaviour of its own; the board passes handlers,
 * focus and ARIA attributes as article props, and the copy that floats during a drag goes without
 * them.
 */
import type { ComponentProps } from 'react'
import type { Kandydat } from '@/core/records/recruitment'
import { doswiadczenieKandydata, etykietaOdpowiedzi } from '@/core/recruitment/answers'
import { dataGodzinaPl } from '@/core/time/formatDates'
import { Badge } from '@/ui/Badge'
import { classes } from '@/ui/classes'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { opisEmailaPotwierdzenia, postepWdrozenia } from '../candidateSummaries'
import { nazwaZrodla } from '../sources'
import { dniWEtapie, kandydatZalega } from './candidateBoard'

interface Props extends ComponentProps<'article'> {
  candidate: Kandydat
  /** The board's own moment. */
  now: number
  /**
   * May be empty; it is then left out together with its separator.
   */
  offerName: string
}

/**
 * Keys are the values of ton from opisEmailaPotwierdzenia. Its value brak has no entry because no
 * badge is drawn for it.
 */
const mailTones: Record<string, Tone> = { ok: 'success', blad: 'warning', czeka: 'neutral' }

/**
 * className is taken out of the other props and merged after they are spread, so the board can
 * fade a card without wiping out its own styles.
 */
export function KartaKandydataNaTablicy({ candidate, now, offerName, className, ...card }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const { imie, nazwisko, miasto, doswiadczenie } = candidate
  const days = dniWEtapie(candidate, now)
  // Measured from the same moment as the day count, so the two cannot disagree: a new candidate is
  // marked at 3 days and not at 2.
  const isStale = kandydatZalega(candidate, now)
  const inDays = days === 1 ? t('dzien', { n: days }) : t('dni', { n: days })

  return (
    <article
      aria-label={`${imie} ${nazwisko}`}
      {...card}
      className={classes(
        'cursor-grab rounded-lg bg-surface px-2.5 py-2.25 select-none [-webkit-touch-callout:none]',
        isStale ? 'ring-[1.5px] ring-warning' : 'ring-1 ring-line',
        className,
      )}
    >
      <div className="flex items-baseline gap-2">
        <strong className="min-w-0 flex-1 text-sm font-semibold wrap-anywhere">{`${imie} ${nazwisko}`}</strong>
        <span
          title={t('tyleDniKandydatJestWTym')}
          className={classes('num flex-none text-xs', isStale ? 'font-medium text-warning-text' : 'text-muted')}
        >
          {isStale && '● '}
          {days === 0 ? t('dzis') : inDays}
        </span>
      </div>
      <p className="caption">{[offerName, miasto].filter(Boolean).join(' · ')}</p>
      {doswiadczenie && <p className="caption">{etykietaOdpowiedzi(doswiadczenieKandydata, doswiadczenie)}</p>}
      <CandidateChips candidate={candidate} />
    </article>
  )
}

function CandidateChips({ candidate }: { candidate: Kandydat }) {
  const { t } = useText('sek.PanelRekrutacja')
  // pliki may be missing, and the search for a CV below needs an array.
  const { zrodlo, zrodloWpisu, rejestr, mozliwyDuplikat, etap, faktyCV, kontoAgenta, pliki = [] } = candidate
  // For a candidate entered by hand, the first badge says so in place of the source. A referral
  // would then be lost from view, so it gets a badge of its own.
  const isByHand = zrodloWpisu === 'reczne'
  // Waiting to be read and being read look the same on the card.
  const isReading = faktyCV?.stan === 'czeka' || faktyCV?.stan === 'czytam'
  const progress = postepWdrozenia(candidate)
  const mail = opisEmailaPotwierdzenia(candidate)

  return (
    <div className="mt-1.5 flex flex-wrap gap-1">
      <Badge tone="outline">{isByHand ? t('dodanyRecznie') : nazwaZrodla(zrodlo)}</Badge>
      {rejestr === 'tak' && <Badge tone="success">{t('wRejestrze')}</Badge>}
      {isByHand && /^poleceni[ea]$/.test(zrodlo) && <Badge tone="accent">{t('polecenie')}</Badge>}
      {mozliwyDuplikat && <Badge tone="warning">{t('mozliwyDuplikat')}</Badge>}
      {etap === 'przyjety' && (
        <Badge tone="info" title={t('krokiWdrozenia')}>
          {t('wdrozenie2', {
            a: kontoAgenta?.uid ? t('kontoKelvo') : '',
            b: progress.gotowe,
            c: progress.wszystkie,
          })}
        </Badge>
      )}
      {isReading && <Badge>{t('czytamCv')}</Badge>}
      {pliki.some(({ rodzaj }) => rodzaj === 'cv') && <Badge>{t('cv')}</Badge>}
      {mail && mail.ton !== 'brak' && (
        <Badge tone={mailTones[mail.ton]} title={[mail.opis, dataGodzinaPl(mail.kiedy)].filter(Boolean).join(' ')}>
          {mail.krotko}
        </Badge>
      )}
    </div>
  )
}
