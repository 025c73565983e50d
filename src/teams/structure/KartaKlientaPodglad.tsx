/*
 * Shows one client, for reading, in a drawer that follows the office's protection setting. The
 * outer component finds the client's owner among the office's people and settles one flag,
 * isWhole, which Content obeys for what it reveals. With protection off, or once the client has
 * the status statusSprzedana, the drawer gives contact data, policies and history texts; otherwise
 * it gives the status, source, dates and just the number of history entries. A missing client
 * leaves the drawer open with a short notice in place of the content.
 */
import { kwotaZl } from '@/core/amounts/formatAmounts'
import { etykietaZrodla, historyTypeLabel, statusLabel, statusSprzedana } from '@/core/leads/leadVocabulary'
import { nazwaKlientaZOchrona } from '@/core/leads/maskLead'
import { nazwaLubEmail } from '@/core/people/people'
import { clientPolicies } from '@/core/policies/policies'
import { policyCategoryLabel } from '@/core/policies/policyCategories'
import { readMoney } from '@/core/amounts/readAmounts'
import type { Lead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { withColon } from '@/core/texts/text'
import { dataPl, formatDateTime } from '@/core/time/formatDates'
import { czasUtworzenia, indeksLudzi, type OsobaBiura, osobaLeada } from '@/reports/statistics'
import { ostatniKontakt } from '@/reports/leadDigest'
import { Banner } from '@/ui/Banner'
import { Drawer } from '@/ui/Drawer'
import { Pairs } from '@/ui/Pairs'
import { useText } from '@/ui/useText'
import { shownHistory } from './officeClients'

interface Props {
  /**
   * Undefined when the opened id is not among the office's cards; title and body then fall back to
   * general texts.
   */
  lead: Lead | undefined
  ochrona: boolean
  ludzie: readonly OsobaBiura[]
  nazwaBiura: string
  /** This look could not be noted in the office's journal. */
  bladDziennika: boolean
  zamknij: () => void
}

/**
 * Limit on the text shown for one history entry: 900 characters are cut to the first 600, while
 * 200 show whole.
 */
const longestEntry = 600

/** A client's card for his office's director: to read, and whole only when the office lets him. */
export function KartaKlientaPodglad({ lead, ochrona, ludzie, nazwaBiura, bladDziennika, zamknij }: Props) {
  const { t } = useText('strukturaDyrektor')
  // Without a lead the && stops here, so the index of people is built only when there is an owner
  // to look up.
  const owner = lead && osobaLeada(lead, indeksLudzi(ludzie))
  // Parts may be empty or undefined, such as a missing source or an owner not found. They are
  // filtered out before the join, so the subtitle gets no stray separators.
  const details = lead && [
    statusLabel(lead.status),
    lead.source && etykietaZrodla(lead.source),
    owner && `${withColon(t('opiekun'))} ${nazwaLubEmail(owner)}`,
  ]

  return (
    <Drawer
      forReading
      onClose={zamknij}
      title={nazwaKlientaZOchrona(lead, ochrona) || t('klient')}
      subtitle={
        <>
          {t('kartaTylkoOdczyt')} · {nazwaBiura}
          {details && <span className="block">{details.filter(Boolean).join(' · ')}</span>}
        </>
      }
    >
      {bladDziennika && <Banner tone="warning">{t('bladDziennika')}</Banner>}
      {lead ? (
        <Content lead={lead} isWhole={!ochrona || lead.status === statusSprzedana} />
      ) : (
        <p className="text-muted">{t('brakKarty')}</p>
      )}
    </Drawer>
  )
}

/**
 * Everything personal hangs on isWhole, which the caller decides. A new field with contact data
 * needs the same condition as phone, email and address below.
 */
function Content({ lead, isWhole }: { lead: Lead; isWhole: boolean }) {
  const { t } = useText('strukturaDyrektor')
  // Needed in both modes: a whole card lists these entries, a protected one tells only how many
  // there are.
  const history = shownHistory(lead)
  // Rows with a falsy value are dropped before rendering, so an absent phone and a protected one
  // vanish in the same way. The two dates fall back to a dash, which keeps their rows in place
  // when no date is known.
  const facts: [string, string | undefined | false][] = [
    [t('status'), statusLabel(lead.status)],
    [t('zrodlo'), lead.source && etykietaZrodla(lead.source)],
    [t('dodano'), dataPl(czasUtworzenia(lead)) || '—'],
    [t('ostatniKontakt'), dataPl(ostatniKontakt(lead)) || '—'],
    [t('telefon'), isWhole && lead.phone],
    [t('email'), isWhole && lead.email],
    [t('adres'), isWhole && (lead.address || lead.city)],
  ]

  return (
    <>
      {!isWhole && <Banner>{t('kartaOchrona')}</Banner>}
      <section>
        <h3 className="mb-2 font-medium">{t('daneKlienta')}</h3>
        <Pairs pairs={facts.filter((fact): fact is [string, string] => Boolean(fact[1]))} />
      </section>
      {isWhole ? (
        <>
          <Policies policies={clientPolicies(lead)} />
          <section>
            <h3 className="mb-1 font-medium">{t('historia')}</h3>
            {history.length === 0 && <p className="text-sm text-muted">{t('brakHistorii')}</p>}
            <ul className="divide-y">
              {history.map((entry) => (
                <li key={entry.id} className="py-2">
                  <p className="caption">
                    {historyTypeLabel(entry.type)} · {formatDateTime(entry.date)}
                  </p>
                  <p className="wrap-anywhere whitespace-pre-line">{entry.content?.slice(0, longestEntry)}</p>
                </li>
              ))}
            </ul>
          </section>
        </>
      ) : (
        <p className="text-sm text-muted">{t('wpisowHistorii', { n: history.length })}</p>
      )}
      <p className="caption">{t('kartaStopka')}</p>
    </>
  )
}

/**
 * Rendered only for a whole card, so nothing in here checks the protection again.
 */
function Policies({ policies }: { policies: readonly Policy[] }) {
  const { t } = useText('strukturaDyrektor')
  return (
    <section>
      <h3 className="mb-1 font-medium">{t('polisyKlienta')}</h3>
      {policies.length === 0 && <p className="text-sm text-muted">{t('brakPolis')}</p>}
      <ul className="divide-y">
        {policies.map((policy, place) => {
          // Tells an unknown premium from a zero one. The number 0 or a text like "1200 zł" holds
          // a digit and is shown as an amount; null, undefined or a text without digits gives a
          // dash and never reaches readMoney.
          const hasPremium = /\d/.test(String(policy.premium ?? ''))
          // The category's label comes first; the product stands in only when no category is set.
          const kind = policy.policyCategory ? policyCategoryLabel(policy.policyCategory) : policy.product
          // Insurer and premium fall back to a dash and so keep their places, while an empty kind,
          // end date or resignation mark is left out of the line.
          const parts = [
            policy.insurer || '—',
            kind,
            hasPremium ? kwotaZl(readMoney(policy.premium)) : '—',
            policy.endDate && `${t('do')} ${policy.endDate}`,
            policy.policyStatus === 'resignation' && t('rezygnacja'),
          ]
          // Position serves as the key only for a policy without an id, so such rows are matched
          // by their order between renders.
          return (
            <li key={policy.id ?? place} className="py-2">
              {parts.filter(Boolean).join(' · ')}
            </li>
          )
        })}
      </ul>
    </section>
  )
}
