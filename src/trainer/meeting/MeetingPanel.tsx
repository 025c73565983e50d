/*
 * Shows one of three things for an online meeting: why listening is impossible here, how to set it
 * up, or how it is going. Ability is checked first, and the activity then decides between the
 * instructions and the running view. The sound levels come in a store of their own, apart from the
 * desk state, and only the innermost component that draws them subscribes to it.
 */
import type { ReactNode } from 'react'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { Progress } from '@/ui/Progress'
import { Spinner } from '@/ui/Spinner'
import { useText } from '@/ui/useText'
import type { DeskState } from '../desk/deskState'
import type { PoziomyKanalow } from '../engine/conversation'
import type { MozliwoscSluchania } from '../engine/listener'
import { type Store, useStore } from '../Store'

interface Props {
  ability: MozliwoscSluchania
  state: DeskState
  /**
   * Handed down as the store itself. Reading its value any higher up would redraw that whole part
   * with every change of level.
   */
  levels: Store<PoziomyKanalow>
  hasLead: boolean
}

export function MeetingPanel({ ability, state, levels, hasLead }: Props) {
  const { t } = useText('sek.TrenerAI')
  // The reason picks the text: "telefon" has its own message, and any other reason gets the one
  // about the browser.
  if (!ability.ok)
    return (
      <Banner tone="warning">
        {ability.powod === 'telefon'
          ? t('sluchanieSpotkanOnlineDzialaNaKomputerze')
          : t('sluchanieSpotkanOnlineDzialaWPrzegladarc')}
      </Banner>
    )
  // While the activity is "starting" the instructions stay up. "finishing" still counts as under
  // way, because the last fragments are being transcribed and their counters matter until the end.
  const isUnderWay = state.activity === 'listening' || state.activity === 'finishing'
  return <Card>{isUnderWay ? <Hearing state={state} levels={levels} /> : <Instructions hasLead={hasLead} />}</Card>
}

function Instructions({ hasLead }: { hasLead: boolean }) {
  const { t } = useText('sek.TrenerAI')
  // A sentence with a bold phrase is put together from several texts, so each piece has to fit its
  // neighbours when one is reworded.
  const strong = (text: string): ReactNode => <strong>{text}</strong>
  return (
    <div className="flex flex-col gap-1.5">
      <p className="font-medium">{t('klientNieWidziZadnegoBotaSluchasz')}</p>
      <p>
        {t('n1OtworzSpotkanieMeetTeamsZoom')} {strong(t('osobnejKarcieTejPrzegladarki'))}.
      </p>
      <p>
        {t('n2KliknijSluchajSpotkaniaWybierzKarte')} {strong(t('udostepnijTezDzwiekKarty'))}.
      </p>
      <p>{t('n3TwojGlosBierzemyZMikrofonu')}</p>
      <p>
        {t('teamsAlboZoomJakoProgramNa')} {strong(t('calyEkran'))} {t('iZaznacz')}{' '}
        {strong(t('udostepnijTezDzwiekSystemu'))}.
      </p>
      <p>{t('swojEkranKlientowiPokazujeszWTeams')}</p>
      <p className="text-muted">{t('ciszaNieJestWysylanaNagranieNie')}</p>
      {!hasLead && <p className="text-muted">{t('podsumowanieTrafiDoKartyKlientaGdy')}</p>}
    </div>
  )
}

/**
 * The time of speech is always shown, while the counts of fragments in progress and of failed ones
 * appear only above zero. At the end a spinner takes the place of the note about the bars.
 */
function Hearing({ state, levels }: Pick<Props, 'state' | 'levels'>) {
  const { t } = useText('sek.TrenerAI')
  const { activity, segments, failedSegments } = state
  // `mowaSekund` is split into minutes and a remainder: 125 is shown as 2 min 5 s.
  const { mowaSekund, wTrakcie } = segments
  return (
    <div className="flex flex-col gap-3">
      <Levels levels={levels} />
      <p className="num flex flex-wrap gap-x-4 gap-y-1 text-sm text-muted">
        <span>
          {t('mowaPrzeslana')} {Math.floor(mowaSekund / 60)} {t('min')} {mowaSekund % 60} s
        </span>
        {wTrakcie > 0 && (
          <span>
            {t('przepisuje')} {wTrakcie}
          </span>
        )}
        {failedSegments > 0 && (
          <span className="text-danger-text">
            {t('nieprzepisaneFragmenty')} {failedSegments}
          </span>
        )}
      </p>
      {activity === 'finishing' ? (
        <p className="flex items-center gap-2">
          <Spinner /> {t('konczePrzepisywanieOstatnichFragmentow')}
        </p>
      ) : (
        <p className="caption">{t('slupekKlientaStoiWMiejscuGdy')}</p>
      )}
    </div>
  )
}

/** They move ten times a second, so nothing else is drawn with them. */
function Levels({ levels }: Pick<Props, 'levels'>) {
  const { t } = useText('trenerAI')
  // This is the subscription to the store, so a new level redraws the two bars and leaves the
  // counters above alone.
  const { klient, agent } = useStore(levels)
  return (
    <div className="grid grid-cols-2 gap-4 narrow:grid-cols-1">
      <Level label={t('clientLevel')} value={klient} tone="success" />
      <Level label={t('agentLevel')} value={agent} tone="accent" />
    </div>
  )
}

/**
 * The level is a fraction that is turned into whole per cent: 0.424 fills the bar to 42.
 */
function Level({ label, value, tone }: { label: string; value: number; tone: 'success' | 'accent' }) {
  return (
    <div>
      <p className="mb-1 text-sm">{label}</p>
      <Progress value={Math.round(value * 100)} label={label} tone={tone} thick />
    </div>
  )
}
