import { BarChart3, Mail, UserSearch } from 'lucide-react'
import type { ReactNode } from 'react'
import { tekstProcentu } from '@/core/amounts/formatAmounts'
import { dateFormat } from '@/core/texts/intlFormats'
import { nazwaLubEmail } from '@/core/people/people'
import { roleLabel } from '@/core/people/roles'
import { intlLocale } from '@/core/texts/text'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { WynikOsoby } from '@/reports/team/personResults'
import type { WynikiZespolu } from '@/reports/team/teamResults'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { kolorRealizacjiCelu } from '@/ui/charts/chartColors'
import { Drawer } from '@/ui/Drawer'
import { LinkButton } from '@/ui/LinkButton'
import { Progress } from '@/ui/Progress'
import { StoredFields } from '@/ui/StoredFields'
import { Tabs } from '@/ui/Tabs'
import { useDraft } from '@/ui/useDraft'
import { useText } from '@/ui/useText'
import { absenceText } from './agentBadges'
import { Awatar } from './Awatar'
import { ActivityTab } from './card/ActivityTab'
import { GoalTab } from './card/GoalTab'
import { PortfolioTab } from './card/PortfolioTab'
import { ResultsTab } from './card/ResultsTab'
import { type ZakladkaKarty, zakladkiKartyAgenta, zakladkiKartyPodgladu } from './panelTables'

interface Props {
  w: WynikOsoby
  wynik: WynikiZespolu
  etykietaMiesiaca: string
  zakladka: ZakladkaKarty
  setZakladka: (tab: ZakladkaKarty) => void
  zamknij: () => void
  onRaportyAgenta: (email: string) => void
  /** Opens the home screen as that person sees it. */
  onPodgladKonta?: (email: string) => void
  navigateToLead?: (leadId: string) => void
  zapiszCelAgenta: (uid: string, skladka: number) => Promise<unknown>
  /** The content of the tabs that belong to the manager alone: talks, licences, notes. */
  trescD2?: (tab: ZakladkaKarty) => ReactNode
  /** One of those tabs holds something typed. */
  niezapisane?: boolean
  /** The absence that covers today. */
  urlop?: { do: string; powod: string } | null
  /** Buttons that call the person. */
  kontakt?: ReactNode
  tylkoPodglad?: boolean
  /** He may set the goal although the rest is only for reading. */
  mozeCele?: boolean
}

const fullDate = dateFormat({})

/** One person of the office, beside the panel. */
export function KartaAgenta(props: Props) {
  const { w, wynik, zakladka, setZakladka, zamknij, etykietaMiesiaca, navigateToLead, trescD2, urlop } = props
  const { osoba, cel, skladka } = w
  const { t } = useText()
  const { t: panel } = useText('sek.PanelZespolu')
  const [typedGoal, setTypedGoal, goal] = useDraft<string | null>(null, osoba.id, null)
  const since = odczytajCzasMs(osoba.createdAt)
  const reached = cel && (skladka / cel) * 100
  const tabs = zakladkiKartyAgenta.filter(({ id }) => !props.tylkoPodglad || zakladkiKartyPodgladu.includes(id))

  function content(): ReactNode {
    const month = { w, wynik, etykietaMiesiaca }
    if (zakladka === 'wyniki') return <ResultsTab {...month} />
    if (zakladka === 'aktywnosc') return <ActivityTab {...month} navigateToLead={navigateToLead} />
    if (zakladka === 'cele') {
      const mayEdit = wynik.biezacy && !osoba.isBlocked && (!props.tylkoPodglad || !!props.mozeCele)
      return (
        <GoalTab
          {...month}
          typed={typedGoal}
          setTyped={setTypedGoal}
          onSave={mayEdit ? (amount) => props.zapiszCelAgenta(osoba.id, amount) : undefined}
        />
      )
    }
    return (zakladka !== 'portfel' && trescD2?.(zakladka)) || <PortfolioTab w={w} navigateToLead={navigateToLead} />
  }

  return (
    <Drawer
      wide
      flush
      forReading
      onClose={zamknij}
      dirty={props.niezapisane || goal.isTyped}
      title={
        <span className="flex flex-wrap items-center gap-x-2.5 gap-y-1">
          <Awatar osoba={osoba} size="lg" />
          {nazwaLubEmail(osoba)}
          {osoba.isBlocked && <Badge tone="danger">{t('userMgmt.switchedOff')}</Badge>}
          {urlop && <Badge tone="teal">{absenceText(urlop)}</Badge>}
        </span>
      }
    >
      <div className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2 px-5 pt-3 pb-1 max-md:px-4">
        <div className="min-w-0 text-sm wrap-anywhere text-muted">
          <p>
            {roleLabel(osoba.role)}
            {since !== null && panel('wZespoleOd', { a: fullDate(intlLocale()).format(since) })}
            {osoba.email && ` · ${osoba.email}`}
          </p>
          {reached !== null && (
            <p className="mt-1 flex items-center gap-2">
              <Progress className="w-28" value={reached} color={kolorRealizacjiCelu(reached)} />
              {panel('celu3', { a: tekstProcentu(reached) })}
            </p>
          )}
        </div>
        {!props.tylkoPodglad && <Contact {...props} />}
      </div>
      <div className="sticky top-0 z-sticky border-b bg-raised px-5 max-md:px-4">
        <Tabs
          label={nazwaLubEmail(osoba)}
          className="shadow-none"
          options={tabs.map(({ id, labelKey }) => ({ value: id, label: t(labelKey) }))}
          value={zakladka}
          onChange={setZakladka}
        />
      </div>
      <StoredFields className="flex flex-col gap-3 p-5 max-md:p-4">{content()}</StoredFields>
    </Drawer>
  )
}

function Contact({ w: { osoba }, kontakt, onRaportyAgenta, onPodgladKonta }: Props) {
  const { t } = useText('sek.PanelZespolu')
  return (
    <div className="flex flex-wrap items-center gap-1.5">
      {kontakt}
      {osoba.email && (
        <LinkButton icon={Mail} href={`mailto:${osoba.email}`} title={t('napiszEmail')}>
          {t('email')}
        </LinkButton>
      )}
      <Button icon={BarChart3} title={t('pelneRaportyTejOsoby')} onClick={() => onRaportyAgenta(osoba.email)}>
        {t('raporty')}
      </Button>
      {onPodgladKonta && (
        <Button icon={UserSearch} title={t('otworzKontoTejOsoby')} onClick={() => onPodgladKonta(osoba.email)}>
          {t('podgladKonta')}
        </Button>
      )}
    </div>
  )
}
