/*
 * Lets a director look into one office: a header bar, tabs over the chosen month, an agent's card
 * and a client's card. PodgladBiura keeps the open client, the noting of visits and the ways out,
 * while OfficeTabs keeps the current tab and the open agent and sends client clicks back up
 * through showClient. The data comes from S, where dane holds the office's records and wyniki its
 * results; without a result a warning takes the place of the tabs. Changes to goals and rates go
 * back through S, and are offered only for an office that is not the user's own and whose goals
 * could be read.
 */
import { ArrowLeft, Handshake, LayoutDashboard, ShieldOff, Target, UserRound, Users } from 'lucide-react'
import { useEffect, useMemo, useState } from 'react'
import { czyOchronaDanych } from '@/core/leads/maskLead'
import { stawkaBiura } from '@/core/people/structurePolicy'
import type { StructureOffice } from '@/core/records/organization'
import { zakresMiesiaca } from '@/core/time/periods'
import { grupujCeleWgMiesiaca } from '@/reports/goals/goalsByMonth'
import type { WynikBiura, WynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { dobreWiesci } from '@/reports/team/dobreWiesci'
import { sygnalyMenadzera, type TypSygnalu } from '@/reports/team/managerSignals'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { type GuestPiece, inOneOrder } from '@/ui/guestPiece'
import { LeaveQuestion } from '@/ui/LeaveQuestion'
import { LoadFailed } from '@/ui/LoadFailed'
import { Tabs } from '@/ui/Tabs'
import { hasUnsavedDraft } from '@/ui/unsavedDraft'
import { useText } from '@/ui/useText'
import { KartaAgenta } from '../panel/KartaAgenta'
import { goalMonths } from '../panel/OwnTab'
import { type ZakladkaKarty, zakladkiKartyPodgladu } from '../panel/panelTables'
import { PulpitZespolu } from '../panel/PulpitZespolu'
import { TabelaAgentow } from '../panel/TabelaAgentow'
import { TabelaCelow } from '../panel/TabelaCelow'
import { EdytorStawkiBiura } from './EdytorStawkiBiura'
import { KartaKlientaPodglad } from './KartaKlientaPodglad'
import { ListaKlientowBiura } from './ListaKlientowBiura'
import { useDirectorVisits } from './useDirectorVisits'

interface Props {
  S: WynikiStruktury
  orgId: string
  etykieta: string
  user: { uid: string; email: string }
  userOrgId: string | null
  zamknij: () => void
  /** Opened at once. */
  startAgent?: string | null
  etykietaPowrotu?: string
  /** Tabs of other subsystems, for this office. */
  guestsOf: (biura: readonly StructureOffice[]) => GuestPiece[]
}

/**
 * The order here is the order on screen. The 'polecajacy' tab has no content of its own and is
 * filled by guest pieces.
 */
const tabs = [
  { id: 'pulpit', labelKey: 'strukturaDyrektor.zakladka_pulpit', icon: LayoutDashboard },
  { id: 'agenci', labelKey: 'strukturaDyrektor.zakladka_agenci', icon: Users },
  { id: 'cele', labelKey: 'strukturaDyrektor.zakladka_cele', icon: Target },
  { id: 'klienci', labelKey: 'strukturaDyrektor.zakladka_klienci', icon: UserRound },
  { id: 'polecajacy', labelKey: 'strukturaDyrektor.zakladka_polecajacy', icon: Handshake },
] as const

type TabId = (typeof tabs)[number]['id']

/** A director looks into one of his offices. Its people's licences, talks, summaries and notes stay with its manager. */
export function PodgladBiura(props: Props) {
  const { S, orgId, user, userOrgId, zamknij, etykietaPowrotu, guestsOf } = props
  const { t } = useText('strukturaDyrektor')
  // In the user's own office no visit is noted, no journal warning appears, and goals and rates
  // cannot be changed from here. With a null userOrgId no office counts as own.
  const isOwn = orgId === userOrgId
  const nazwa = S.nazwaBiura(orgId)
  // Either lookup may come back undefined for an office whose data is not there, hence the
  // optional chaining and the fallbacks below.
  const office = S.dane[orgId]
  const result = S.wyniki[orgId]
  // One value feeds the header badge, the client list and the client's card, so the three cannot
  // disagree about protection.
  const ochrona = czyOchronaDanych(office?.org)
  // Holds only the id. The card is looked up among the office's cards on each render, so refreshed
  // data reaches an open drawer, and a client who has gone from them leaves it with undefined.
  const [openClient, setOpenClient] = useState<string | null>(null)
  // True while the question about leaving is on screen; the back button asks it only when there is
  // an unsaved draft, and otherwise closes the view at once.
  const [isLeaving, setLeaving] = useState(false)
  const { noteVisit, hasFailed } = useDirectorVisits(user, orgId)
  // The list of offices may change while this view is open, for example after a refresh, and the
  // office may no longer be in it.
  const hasLeft = !S.listaBiur.includes(orgId)
  // The toast and the parent's state change must not happen during rendering, so they wait for
  // this effect. A parent that passes a new zamknij on each render makes the effect run again, but
  // it returns at once while the office is still listed.
  useEffect(() => {
    if (!hasLeft) return
    setAiToast({ type: 'error', message: t('biuroPozaStruktura') })
    zamknij()
  }, [hasLeft, t, zamknij])

  // An empty id is ignored. The card opens without waiting for the visit to be noted; if noting
  // fails, hasFailed turns into a warning inside the drawer instead of blocking it.
  function showClient(leadId: string) {
    if (!leadId) return
    setOpenClient(leadId)
    if (!isOwn) void noteVisit(leadId)
  }

  return (
    <div className="flex flex-col gap-3">
      <div className="sticky top-0 z-sticky -mx-2 flex flex-wrap items-center gap-x-3 gap-y-2 border-b bg-surface px-2 py-2">
        <Button icon={ArrowLeft} onClick={() => (hasUnsavedDraft() ? setLeaving(true) : zamknij())}>
          {etykietaPowrotu || t('wrocDoStruktury')}
        </Button>
        {isLeaving && <LeaveQuestion onLeave={zamknij} onStay={() => setLeaving(false)} />}
        <p className="min-w-0 flex-1 basis-72 text-sm text-soft">
          {isOwn ? t('podgladWlasne', { nazwa }) : t('podgladPasek2', { nazwa })}
        </p>
        {!ochrona && (
          <Badge tone="warning" icon={ShieldOff}>
            {t('ochronaWylaczona')}
          </Badge>
        )}
      </div>
      {office?.bladTrackera && <Banner tone="warning">{t('bladTrackera')}</Banner>}
      {result ? (
        <OfficeTabs
          {...props}
          result={result}
          isOwn={isOwn}
          ochrona={ochrona}
          showClient={showClient}
          guests={guestsOf([{ orgId, nazwa }])}
        />
      ) : (
        <Banner tone="warning">{t('bladBiura')}</Banner>
      )}
      {result && openClient && (
        <KartaKlientaPodglad
          lead={office?.karty.find(({ id }) => id === openClient)}
          ochrona={ochrona}
          ludzie={office?.ludzie ?? []}
          nazwaBiura={nazwa}
          bladDziennika={hasFailed && !isOwn}
          zamknij={() => setOpenClient(null)}
        />
      )}
    </div>
  )
}

/**
 * Takes the view's own props apart from guestsOf, since the parent has already called it for this
 * one office and passes the resulting pieces.
 */
interface TabsProps extends Omit<Props, 'guestsOf'> {
  /**
   * Present for certain: the parent renders the tabs only when the office has a result.
   */
  result: WynikBiura
  isOwn: boolean
  ochrona: boolean
  showClient: (leadId: string) => void
  guests: readonly GuestPiece[]
}

/**
 * The signal types a director is shown here; whatever else sygnalyMenadzera returns is dropped.
 */
const shownSignals: readonly TypSygnalu[] = ['sprzedaz', 'odnowienia', 'kontakt', 'cel', 'uspieni']
/**
 * Stands in for callbacks the shared panel parts take but this view does not serve, namely opening
 * a candidate and an agent's reports.
 */
const doNothing = () => {}

function OfficeTabs(props: TabsProps) {
  const { S, orgId, etykieta, startAgent, result, isOwn, ochrona, showClient, guests } = props
  const { t: full } = useText()
  const { t } = useText('strukturaDyrektor')
  // startAgent counts only on mounting, for this state and for the card below. A later change of
  // the prop moves neither of them unless the component is mounted afresh.
  const [tab, setTab] = useState<TabId>(startAgent ? 'agenci' : 'pulpit')
  const [card, setCard] = useState<{ uid: string; tab: ZakladkaKarty } | null>(
    startAgent ? { uid: startAgent, tab: 'wyniki' } : null,
  )
  const { wynik, celBiura } = result
  const { teraz, miesiacWybrany } = S
  const office = S.dane[orgId]
  // Looked up for the start of the shown month. The dashboard asks the same function about the
  // month before, by shifting that date with -1.
  const stawka = stawkaBiura(office?.org, wynik.miesiac.od)
  // Governs the goals and the rate editor alike. When goals failed to load, editing is off, since
  // the forms would start from goals that were never read.
  const mozeCele = !isOwn && !office?.bladCelow
  // Memoized on the result and the time, so switching tabs or opening a card does not work the
  // signals out again.
  const sygnaly = useMemo(
    () => sygnalyMenadzera({ wynik, teraz }).filter(({ typ }) => shownSignals.includes(typ)),
    [wynik, teraz],
  )
  // An empty uid closes the card. A card tab outside zakladkiKartyPodgladu becomes 'wyniki', so a
  // shared panel may ask for a tab this view withholds and still open the agent.
  const openAgent = (uid: string, cardTab: ZakladkaKarty = 'wyniki') =>
    setCard(uid ? { uid, tab: zakladkiKartyPodgladu.includes(cardTab) ? cardTab : 'wyniki' } : null)
  // Without a guest piece placed in 'polecajacy' four tabs remain, and idzDo below looks only
  // among these: an id that is not shown leads to 'pulpit'.
  const shownTabs = tabs.filter(({ id }) => id !== 'polecajacy' || guests.some(({ place }) => place === id))
  // Found by id in the current result, so the card follows the chosen month. An agent absent from
  // the list gives no card, but the choice stays in state and the card returns if the agent
  // reappears while the tabs stay mounted.
  const shownPerson = card && wynik.lista.find(({ osoba }) => osoba.id === card.uid)

  return (
    <>
      <Tabs
        label={S.nazwaBiura(orgId)}
        options={shownTabs.map(({ id, labelKey, icon }) => ({ value: id, label: full(labelKey), icon }))}
        value={tab}
        onChange={setTab}
      >
        {tab === 'pulpit' && (
          <PulpitZespolu
            tylkoPodglad
            mozeCele={mozeCele}
            wynik={wynik}
            sygnaly={sygnaly}
            wiesci={dobreWiesci(wynik)}
            celBiura={celBiura}
            etykietaMiesiaca={etykieta}
            stawkaPoprzednia={stawkaBiura(office?.org, zakresMiesiaca(wynik.miesiac.od, -1).od)}
            otworzAgenta={openAgent}
            otworzKandydata={doNothing}
            idzDo={(id) => setTab(shownTabs.find((known) => known.id === id)?.id ?? 'pulpit')}
          />
        )}
        {tab === 'agenci' && (
          <TabelaAgentow
            tylkoPodglad
            wynik={wynik}
            etykietaMiesiaca={etykieta}
            otworzAgenta={openAgent}
            onRaportyAgenta={doNothing}
            stawkaPanel={
              mozeCele && (
                <EdytorStawkiBiura
                  stawka={stawka}
                  biezacy={wynik.biezacy}
                  zapisz={(changed) => S.zapiszStawke(orgId, changed)}
                />
              )
            }
          />
        )}
        {tab === 'cele' && office?.bladCelow && (
          <LoadFailed className="panel" text={full('sek.ZespolView.bladCelow')} onRetry={S.odswiezWszystko} />
        )}
        {tab === 'cele' && !office?.bladCelow && (
          <TabelaCelow
            tylkoPodglad
            mozeCele={mozeCele}
            wynik={wynik}
            miesiace={goalMonths(teraz)}
            celeWgMiesiaca={grupujCeleWgMiesiaca(office?.cele)}
            zapiszCele={(miesiac, agenci, biuro) => S.zapiszCele(orgId, miesiac, agenci, biuro)}
            otworzAgenta={openAgent}
          />
        )}
        {tab === 'klienci' && (
          <ListaKlientowBiura
            karty={office?.karty ?? []}
            ludzie={office?.ludzie ?? []}
            ochrona={ochrona}
            otworz={showClient}
          />
        )}
        {tab === 'polecajacy' &&
          inOneOrder(
            [],
            guests.filter(({ place }) => place === tab),
          )}
      </Tabs>
      {shownPerson && (
        <KartaAgenta
          key={card.uid}
          tylkoPodglad
          mozeCele={mozeCele && wynik.biezacy}
          w={shownPerson}
          wynik={wynik}
          etykietaMiesiaca={etykieta}
          zakladka={card.tab}
          setZakladka={(cardTab) => openAgent(card.uid, cardTab)}
          zamknij={() => setCard(null)}
          onRaportyAgenta={doNothing}
          navigateToLead={showClient}
          zapiszCelAgenta={(uid, skladka) => S.zapiszCele(orgId, miesiacWybrany, { [uid]: skladka })}
        />
      )}
      {tab === 'klienci' && !office && <Banner tone="warning">{t('bladBiura')}</Banner>}
    </>
  )
}
