/*
 * Draws the recruitment screen of one office: a row of tabs, the view chosen there, and over it
 * the window for adding a candidate and the card of one candidate. Candidates arrive through
 * props, while job offers and mail templates are loaded here and handed down. The board, the bench
 * and the referrals only report an id through setOpenId; the card is then looked up in the current
 * list, so it follows live changes. A failed read shows a banner and hides the views that depend
 * on it.
 */
import { UserPlus } from 'lucide-react'
import { type Dispatch, type SetStateAction, useMemo, useState } from 'react'
import { type Stored, where } from '@/core/database/documents'
import { jobOffersCollection } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import type { SessionUser } from '@/core/records/user'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Segments } from '@/ui/Segments'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { AutomatyczneEmaile } from './AutomatyczneEmaile'
import { TablicaKandydatow } from './board/CandidateBoard'
import { candidatesOnBench } from './candidateSummaries'
import { KartaKandydata } from './card/KartaKandydata'
import { LawkaRezerwowych } from './LawkaRezerwowych'
import { FormPreview } from './offers/FormPreview'
import { OfertyILinki } from './offers/OfertyILinki'
import { OknoDodaniaKandydata } from './OknoDodaniaKandydata'
import { PoleceniaRekrutacji } from './PoleceniaRekrutacji'
import type { TeamMember } from './teamMember'
import { useTemplates } from './useTemplates'

type Tab = 'tablica' | 'oferty' | 'formularz' | 'lawka' | 'polecenia' | 'emaile'

interface Props {
  user: SessionUser
  orgId: string
  office: Organization | null
  team: readonly TeamMember[]
  /** The office's candidates, kept live by the host. */
  candidates: readonly Stored<Kandydat>[]
  /** Why they could not be read. */
  candidatesError?: string
  /** The candidate whose card is open. */
  openId: string | null
  /**
   * Accepts an updater function as well as a value; closing the card relies on this to compare
   * with the id that is open at that moment.
   */
  setOpenId: Dispatch<SetStateAction<string | null>>
  onOpenAgent?: (uid: string) => void
}

/** How an office finds new agents, from the offer to their first day. */
export function PanelRekrutacja(props: Props) {
  const { user, orgId, office, team, candidates, candidatesError, openId, setOpenId, onOpenAgent } = props
  const { t } = useText('sek.PanelRekrutacja')
  const [tab, setTab] = useState<Tab>('tablica')
  const [isAdding, setAdding] = useState(false)
  // Limited to the offers of this office. The same list feeds the two offer tabs, the board, the
  // bench and the open card.
  const list = useList<OfertaPracy>([jobOffersCollection], [where('orgId', '==', orgId)])
  // Newest first by the text of utworzono, so an offer without it sinks to the end. When two
  // stamps are equal, the active offer goes before the inactive one. toSorted makes a copy and
  // leaves the live records in their own order.
  const offers = useMemo(
    () =>
      list.records.toSorted(
        (a, b) => (b.utworzono ?? '').localeCompare(a.utworzono ?? '') || Number(b.aktywna) - Number(a.aktywna),
      ),
    [list.records],
  )
  const { templates, setTemplates, hasFailed, reload } = useTemplates(orgId)
  // Worked out whichever tab is shown, because the tab itself carries the count.
  const onBench = candidatesOnBench(candidates)
  // Undefined when no card is open and also when the candidate has left the list, so the card
  // disappears even though openId still holds the id.
  const opened = candidates.find(({ id }) => id === openId)
  // One banner serves both failures, and the offers' message hides the candidates' one when both
  // occur.
  const error = list.error ? t('nieUdaloSieWczytacOfert') : candidatesError
  // These two tabs stand or fall with the offers, the mail tab with neither list, and the others
  // with the candidates. If only the offers fail, the board stays usable below the banner.
  const showsOffers = tab === 'oferty' || tab === 'formularz'
  // What could not be read would look like an office without offers or candidates.
  const isUnread = tab !== 'emaile' && (showsOffers ? list.error !== null : !!candidatesError)

  const tabs: { value: Tab; label: string; count?: number }[] = [
    { value: 'tablica', label: t('tablicaKandydatow') },
    { value: 'oferty', label: t('ofertyILinki'), count: offers.length },
    { value: 'formularz', label: t('podgladFormularza') },
    { value: 'lawka', label: t('lawkaRezerwowych'), count: onBench.length },
    { value: 'polecenia', label: t('polecenia') },
    { value: 'emaile', label: t('automatyczneEMaile') },
  ]

  // Most views are mounted only while their tab is chosen, so state they keep themselves is lost
  // on leaving. The mail templates are the exception: once loaded, their editor stays mounted and
  // is merely hidden.
  return (
    <div className="flex min-w-0 flex-col gap-3">
      {error && <Banner tone="danger">{error}</Banner>}
      <div className="flex flex-wrap items-center gap-2">
        <Segments label={t('rekrutacja')} options={tabs} value={tab} onChange={setTab} />
        <Button className="ml-auto" icon={UserPlus} onClick={() => setAdding(true)}>
          {t('dodajKandydataRecznie')}
        </Button>
      </div>
      {tab === 'tablica' && !isUnread && (
        <TablicaKandydatow
          user={user}
          candidates={candidates}
          offers={offers}
          onOpen={setOpenId}
          onGoToOffers={() => setTab('oferty')}
        />
      )}
      {tab === 'oferty' && !isUnread && (
        <OfertyILinki
          user={user}
          orgId={orgId}
          office={office}
          offers={list.loading ? null : offers}
          candidates={candidates}
        />
      )}
      {tab === 'formularz' && !isUnread && <FormPreview offers={offers} onGoToOffers={() => setTab('oferty')} />}
      {tab === 'lawka' && !isUnread && <LawkaRezerwowych candidates={onBench} offers={offers} onOpen={setOpenId} />}
      {tab === 'polecenia' && !isUnread && (
        <PoleceniaRekrutacji candidates={candidates} team={team} onOpen={setOpenId} />
      )}
      {templates && (
        // What is typed there outlives a look at the candidates.
        <div hidden={tab !== 'emaile'}>
          <AutomatyczneEmaile templates={templates} onSaved={setTemplates} />
        </div>
      )}
      {tab === 'emaile' &&
        !templates &&
        (hasFailed ? <LoadFailed onRetry={reload} /> : <Loading text={t('wczytujeSzablony')} />)}

      {isAdding && (
        <OknoDodaniaKandydata
          offers={offers}
          onClose={(id) => {
            // The window may close without an id, and then no card opens. With an id, the card
            // appears as soon as the live list contains that candidate.
            setAdding(false)
            if (id) setOpenId(id)
          }}
        />
      )}
      {opened && (
        <KartaKandydata
          key={opened.id}
          user={user}
          office={office}
          candidate={opened}
          candidates={candidates}
          offers={offers}
          templates={templates}
          team={team}
          onOpenAgent={
            onOpenAgent &&
            ((uid) => {
              // The card is closed before the host is told, so it does not stay open over the
              // agent.
              setOpenId(null)
              onOpenAgent(uid)
            })
          }
          // Once he is deleted, somebody else's card may be open.
          onClose={() => setOpenId((now) => (now === opened.id ? null : now))}
        />
      )}
    </div>
  )
}
