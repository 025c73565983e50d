/*
 * Shows an adviser how much time the office saved him in a chosen number of days and what waits
 * for his decision. `useReading` fetches the raw records for the user and organisation,
 * `officeValue` reduces them to figures for the window, and `Figures` lays those out. Choosing
 * another window counts the same records anew without reading; the refresh button and the retry
 * after a failure do read again.
 */
import { Hourglass, ListChecks, Mail, Phone, PhoneIncoming, RefreshCw, TriangleAlert } from 'lucide-react'
import { useState } from 'react'
import { nowIso } from '@/core/time/today'
import { db } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import { formatDelay } from '@/secretariat/requests'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Segments } from '@/ui/Segments'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import { useReading } from '../useReading'
import { minutesPerActivity, officeValue, type OfficeValueSummary, readOfficeWork, valueWindows } from './officeValue'

interface Props {
  user: OfficePerson
  orgId: string
  /** The days that it looks back on at first. */
  dni?: number
}

/**
 * Length to which the oldest question is cut; the closing quote is added after the cut.
 */
const shownOfQuestion = 60

/** How much of his own time the secretariat saved an adviser, and where its work waits for him. */
export function OfficeValueReport({ user, orgId, dni = 30 }: Props) {
  const { t } = useText('sek.OfficeValueReport')
  // `dni` sets only the first choice; a later change of the prop doesn't move the window.
  const [days, setDays] = useState(dni)
  // The window isn't part of the key, because `readOfficeWork` reads with the longest one in mind.
  // With `days` in the key each switch would go to the database.
  const reading = useReading(`${user.uid} ${orgId}`, () => readOfficeWork(db, user, orgId))

  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-2">
        <h2 className="mr-auto font-semibold narrow:basis-full">{t('ileDajeTwojeBiuro')}</h2>
        <Segments
          label={t('przezOstatnie')}
          options={valueWindows.map((value) => ({ value, label: t('ileDni', { n: value }) }))}
          value={days}
          onChange={setDays}
        />
        <IconButton label={t('odswiez')} icon={RefreshCw} busy={reading.loading} onClick={reading.readAgain} />
      </div>
      {reading.loading && <Loading text={t('licze')} />}
      {reading.hasFailed && <LoadFailed className="panel" onRetry={reading.readAgain} />}
      {reading.report && <Figures value={officeValue(reading.report, user.email, days)} days={days} />}
    </div>
  )
}

/**
 * Expects figures already counted for `days`, which it uses only in the caption.
 */
function Figures({ value, days }: { value: OfficeValueSummary; days: number }) {
  const { t } = useText('sek.OfficeValueReport')
  // The closing quote comes from the common texts, hence a second translator without a section.
  const { t: say } = useText()
  // The notes and the footnote quote the same rates that `officeValue` multiplies by, so changing
  // a rate changes the text and the sum together.
  const { rozmowa, przychodzace, zlecenie, mail } = minutesPerActivity
  // 125 minutes give 2 and 5, 45 give 0 and 45. `minuty` is a sum of whole numbers, so no fraction
  // appears.
  const [h, m] = [Math.floor(value.minuty / 60), value.minuty % 60]
  // A part that is zero is left out: 120 reads as hours alone, 45 as minutes alone. Zero in all is
  // still shown as minutes.
  const saved = h > 0 ? (m > 0 ? t('godzMin', { h, m }) : t('godz', { h })) : t('min', { m })

  return (
    <>
      <Card>
        <p className="caption">{t('czasKtoregoNieMusialesPoswiecic')}</p>
        <p className="figure">{saved}</p>
        <p className="caption">
          {t('przezOstatnie')} {days} {t('dniPracaKtoraWykonalZaCiebie')}
        </p>
      </Card>
      <StatGroup>
        <StatTile icon={Phone} label={t('rozmowy')} value={value.rozmowy} note={t('poMin', { rozmowa })} />
        <StatTile
          icon={PhoneIncoming}
          label={t('odebraneSprawy')}
          value={value.przychodzace}
          note={t('zalatwioneBezCiebiePoMin', { przychodzace })}
        />
        <StatTile
          icon={ListChecks}
          label={t('wykonaneZlecenia')}
          value={value.zlecenia}
          note={t('poMin2', { zlecenie })}
        />
        <StatTile icon={Mail} label={t('wyslaneMaile')} value={value.maile} note={t('poMin3', { mail })} />
      </StatGroup>
      <Card title={t('gdzieSieZatyka')} icon={Hourglass}>
        <div className="grid grid-cols-2 gap-4 narrow:grid-cols-1">
          <div>
            <p>
              {t('odpowiadaszSrednio')} <b>{averageText(value.sredniaMs)}</b>
            </p>
            <p className="caption">{t('naDecyzji', { ile: value.decyzji })}</p>
          </div>
          <div>
            <p>
              {t('czekaNaCiebie')} <b>{value.otwartych}</b>
            </p>
            {value.czekaNajdluzej && (
              <p className="flex gap-1.5 text-sm text-warning-text">
                <TriangleAlert size={14} className="mt-0.5 flex-none" />
                <span className="wrap-anywhere">
                  {t('najdluzej')}
                  {value.czekaNajdluzej.question.slice(0, shownOfQuestion)}
                  {say('common.quoteEnd')}
                </span>
              </p>
            )}
          </div>
        </div>
        {value.nieodebrane > 0 && (
          <p className="mt-3 border-t pt-3 text-sm">
            {t('klienciNieOdebrali')} <b>{value.nieodebrane}</b> {t('razyJesliToDuzoWartoZmienic')}
          </p>
        )}
      </Card>
      <p className="caption">
        {t('przelicznikRozmowa')} {rozmowa} {t('minOdebranaSprawa')} {przychodzace} {t('minWykonaneZlecenie')}{' '}
        {zlecenie} {t('minMail')} {mail} {t('minLiczoneSaWylacznieCzynnosciWykonane')}
      </p>
    </>
  )
}

/**
 * `formatDelay` takes two moments, not a length, so the average is laid out from time zero:
 * 3,600,000 ms becomes the span from 0 to one hour later. An average may have a fraction, which is
 * cut off. Null, when there was no answer to average, gives a dash.
 */
function averageText(ms: number | null): string {
  return ms === null ? '—' : formatDelay(nowIso(0), nowIso(Math.floor(ms)))
}
