/*
 * Gives a director one screen for all offices of a structure, once the user is known to have a
 * strukturaId. Director loads the results for the chosen month through one hook and shares that
 * object, S, between the tabs and the view of a single office. Its own state is the month, the
 * open office and the tab: an open office takes the place of the tabs, and closing it brings back
 * the tab that was chosen before. A structure error replaces the whole page, while offices that
 * failed are named above the content.
 */
import { ArrowLeft, BookUser, Building2, Handshake, RefreshCw, ScrollText, Settings, Store, Target } from 'lucide-react'
import { useState } from 'react'
import { normalizeStructurePolicy } from '@/core/people/structurePolicy'
import type { StructureOffice } from '@/core/records/organization'
import type { SessionUser } from '@/core/records/user'
import { db } from '@/platform/database'
import { useWynikiStruktury } from '@/reports/structure/useWynikiStruktury'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { type GuestPiece, inOneOrder } from '@/ui/guestPiece'
import { Loading } from '@/ui/Loading'
import { Page } from '@/ui/Page'
import { PageSection } from '@/ui/PageSection'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { NowiAgenciStruktury } from '../agents/NowiAgenciStruktury'
import { useWnioskiAgentow } from '../agents/useWnioskiAgentow'
import { EdytorPolitykiStruktury } from '../policy/EdytorPolitykiStruktury'
import { CeleIProwizjeBiur } from './CeleIProwizjeBiur'
import { DziennikStruktury } from './DziennikStruktury'
import { FailedOffices } from './FailedOffices'
import { KontaStruktury } from './KontaStruktury'
import { PodgladBiura } from './PodgladBiura'
import { PrzegladBiur } from './PrzegladBiur'
import { PrzelacznikMiesiaca } from './PrzelacznikMiesiaca'
import { StructureFault } from './StructureFault'
import { etykietaMiesiaca, type Przesuniecie } from './structureMonths'

interface Props {
  user: SessionUser
  userOrgId: string | null
  /** Tabs of other subsystems, for these offices. */
  guestsOf: (biura: readonly StructureOffice[]) => GuestPiece[]
  onPowrot: () => void
}

/**
 * The keys are written in full because 'rozl.tytul' lies outside strukturaDyrektor; the labels
 * therefore go through full and not through t.
 */
const tabs = [
  { id: 'biura', labelKey: 'strukturaDyrektor.sekcjaBiura', icon: Building2 },
  { id: 'cele', labelKey: 'strukturaDyrektor.sekcjaCele', icon: Target },
  { id: 'polecajacy', labelKey: 'strukturaDyrektor.sekcjaPolecajacy', icon: Handshake },
  { id: 'konta', labelKey: 'strukturaDyrektor.sekcjaKonta', icon: BookUser },
  { id: 'dziennik', labelKey: 'strukturaDyrektor.sekcjaDziennik', icon: ScrollText },
  { id: 'ustawienia', labelKey: 'strukturaDyrektor.sekcjaUstawienia', icon: Settings },
  { id: 'pula', labelKey: 'rozl.tytul', icon: Store },
] as const

type TabId = (typeof tabs)[number]['id']

/**
 * Tabs whose content comes wholly from guest pieces, so they are offered only when there is a
 * piece to show.
 */
const guestTabs: readonly TabId[] = ['polecajacy', 'pula']

/** The director's own screen for all offices of his structure. */
export function StrukturaDyrektorView(props: Props) {
  const { t } = useText('strukturaDyrektor')
  // The check stands outside Director because the hooks there need a strukturaId, and hooks cannot
  // be called behind a condition within one component.
  return props.user.strukturaId ? (
    <Director {...props} strukturaId={props.user.strukturaId} />
  ) : (
    <EmptyState icon={Building2} title={t('brakDostepu')} />
  )
}

function Director({ user, userOrgId, guestsOf, onPowrot, strukturaId }: Props & { strukturaId: string }) {
  const { t } = useText('strukturaDyrektor')
  const { t: full } = useText()
  const [offset, setOffset] = useState<Przesuniecie>(0)
  // Null shows the tabs. The id is also the key of PodgladBiura, so a different office starts with
  // fresh state and no leftover tab or open card.
  const [openOffice, setOpenOffice] = useState<string | null>(null)
  const [tab, setTab] = useState<TabId>('biura')
  // The offset is an input of the hook, so a change of month reaches the tabs and an open office
  // alike through S.
  const S = useWynikiStruktury({ db, strukturaId, przesuniecie: offset, uid: user.uid, email: user.email })
  const zgloszenia = useWnioskiAgentow(strukturaId)
  // Has to stay below the last hook: an earlier return would change the number of hooks between
  // renders, which React does not allow.
  if (S.bladStruktury) return <StructureFault blad={S.bladStruktury} />
  // Results and agents' requests come from two hooks, so the refresh button has to reload both.
  const refresh = () => {
    S.odswiezWszystko()
    zgloszenia.odswiez()
  }

  const { struktura, listaBiur, teraz } = S
  // Pairs each id with its name once, for the guest pieces, the new agents' form and the policy
  // editor.
  const biura = listaBiur.map((orgId) => ({ orgId, nazwa: S.nazwaBiura(orgId) }))
  const etykieta = etykietaMiesiaca(teraz, offset)
  const guests = guestsOf(biura)
  // Ordinary tabs stay in any case. With a guest piece for 'pula' and none for 'polecajacy', six
  // of the seven tabs are shown.
  const shownTabs = tabs.filter(({ id }) => !guestTabs.includes(id) || guests.some(({ place }) => place === id))
  // Undefined while there are no requests loaded, so the 'konta' tab then carries no count instead
  // of a 0 that might be untrue.
  const waiting = zgloszenia.wnioski?.filter(({ stan }) => stan === 'oczekuje').length

  // Called as a plain function, not rendered as a component. A component defined inside Director
  // would be a new type on each render, and React would mount the tab again and lose its state.
  function content() {
    switch (tab) {
      case 'biura':
        return (
          <PrzegladBiur
            S={S}
            etykieta={etykieta}
            biezacy={offset === 0}
            userOrgId={userOrgId}
            otworzBiuro={setOpenOffice}
          />
        )
      case 'cele':
        return <CeleIProwizjeBiur S={S} etykieta={etykieta} userOrgId={userOrgId} />
      case 'konta':
        // Requests and accounts share this tab, and adding an agent reloads S, so the table below
        // can pick up the new account.
        return (
          <div className="flex flex-col gap-3">
            <NowiAgenciStruktury
              strukturaId={strukturaId}
              biura={biura}
              tryb={normalizeStructurePolicy(struktura?.polityka).dodawanieAgentow}
              zgloszenia={zgloszenia}
              poDodaniu={S.odswiezWszystko}
            />
            <KontaStruktury S={S} userOrgId={userOrgId} />
          </div>
        )
      case 'dziennik':
        return <DziennikStruktury S={S} />
      // The editor gets each office's org from S.dane, with null where the office has none, so a
      // missing office is passed on explicitly.
      case 'ustawienia':
        return (
          <PageSection title={t('ustawieniaTytul')}>
            <EdytorPolitykiStruktury
              strukturaId={strukturaId}
              polityka={struktura?.polityka}
              email={user.email}
              stawkiStartowe={user.financialPreferences}
              biura={biura.map((office) => ({ ...office, org: S.dane[office.orgId]?.org ?? null }))}
              poZapisie={(polityka) => {
                // Puts the saved policy into the structure at hand first, keeping its other
                // fields, so the screen need not wait for the reload that follows. With no
                // structure loaded there is nothing to merge into, and only the reload runs.
                if (struktura) S.setStruktura({ ...struktura, polityka })
                S.odswiezWszystko()
              }}
            />
          </PageSection>
        )
      // Reached by 'polecajacy' and 'pula', the two ids without a case above. The first list is
      // empty because this screen adds no pieces of its own to those of the guests.
      default:
        return inOneOrder(
          [],
          guests.filter(({ place }) => place === tab),
        )
    }
  }

  // The body is chosen in a fixed order: loading, then an open office, then the tabs. Loading
  // comes first because the other two rely on a structure that is already there.
  return (
    <Page
      title={struktura?.nazwa || t('struktura')}
      text={S.pierwszeWczytanie || !struktura ? t('wczytuje') : t('podtytul', { n: listaBiur.length })}
      actions={
        <>
          <PrzelacznikMiesiaca teraz={teraz} przesuniecie={offset} setPrzesuniecie={setOffset} />
          <Button icon={RefreshCw} busy={S.laduje} title={t('odswiezPodpowiedz')} onClick={refresh}>
            {t('odswiez')}
          </Button>
        </>
      }
    >
      <FailedOffices S={S} />
      {S.pierwszeWczytanie || !struktura ? (
        <Loading text={t('wczytujeKarty')} />
      ) : openOffice ? (
        <PodgladBiura
          key={openOffice}
          S={S}
          orgId={openOffice}
          etykieta={etykieta}
          user={user}
          userOrgId={userOrgId}
          guestsOf={guestsOf}
          zamknij={() => setOpenOffice(null)}
        />
      ) : (
        <>
          <Tabs
            label={t('etykieta')}
            options={shownTabs.map(({ id, labelKey, icon }) => ({
              value: id,
              label: full(labelKey),
              icon,
              count: id === 'konta' ? waiting : undefined,
            }))}
            value={tab}
            onChange={setTab}
          >
            {content()}
          </Tabs>
          <Button variant="ghost" icon={ArrowLeft} className="self-start" onClick={onPowrot}>
            {t('wroc')}
          </Button>
        </>
      )}
    </Page>
  )
}
