/*
 * Shows three tiles: open business, sold business and this month's earnings. `MoneyFigures` takes
 * the time once and gives it to `Funnel` and `Earnings`, so both work with the same month even
 * around midnight. They also share `isShown` and `buyers`; `leads` matter to the funnel alone and
 * `rates` to the earnings alone. The sums come from helpers, and the components just format them.
 */
import { minutaMs } from '@/core/time/days'
import { formatMoney, shortMoney } from '@/core/amounts/formatAmounts'
import type { Lead } from '@/core/records/lead'
import type { FinancialPreferences } from '@/core/records/user'
import { computeMoneySummary, conversionRateOf } from '@/reports/moneySummary'
import type { SaleFilter } from '@/reports/statistics'
import { Pairs } from '@/ui/Pairs'
import { Progress } from '@/ui/Progress'
import { StatTile } from '@/ui/StatTile'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { estimateMonthEarnings } from './estimateMonthEarnings'
import { OnwardLink } from './OnwardLink'

interface Props {
  leads: readonly Lead[]
  /** All whose purchases may be sales that count here: an agent has also sold to clients who are a colleague's now. */
  buyers: readonly Lead[]
  isShown: SaleFilter
  rates: FinancialPreferences
  onShowList: () => void
}

/** What the open and the closed business is worth, and what it earns this month. */
export function MoneyFigures({ leads, buyers, isShown, rates, onShowList }: Props) {
  // An hour between updates lets a screen that is left open move on to a new day or month.
  const now = useNow(60 * minutaMs)
  return (
    <div className="panel grid grid-cols-2 *:p-4 *:nth-2:border-l narrow:*:p-3 @max-3xl/area:*:last:col-span-2 @max-3xl/area:*:last:border-t @3xl/area:grid-cols-[1fr_1.16fr_1.1fr] @3xl/area:*:last:border-l">
      <Funnel leads={leads} buyers={buyers} isShown={isShown} now={now} onShowList={onShowList} />
      <Earnings buyers={buyers} isShown={isShown} rates={rates} now={now} />
    </div>
  )
}

/**
 * Returns two tiles without a wrapper, because the panel's grid pads and borders its direct
 * children by position. An extra element around them would leave two children for three columns.
 */
function Funnel({ leads, buyers, isShown, now, onShowList }: Omit<Props, 'rates'> & { now: Date }) {
  const { t } = useText('dashboard')
  const funnel = computeMoneySummary({ currentLeads: leads, buyers, isShown }, now)
  // Derived from the same summary as the amounts, so the percentage, the bar and the sums can't
  // drift apart.
  const conversionRate = conversionRateOf(funnel)

  // The large amounts are formatted without a currency because the tile shows it as `unit`; the
  // line for policies in process has no such place and carries its own. With none in process that
  // entry is `false` instead of a pair.
  return (
    <>
      <StatTile
        label={t('funnelInProgress')}
        value={shortMoney(funnel.pendingTotal, '')}
        unit={t('currency')}
        note={`${t('annualPremiums')} (${funnel.countPending} ${t('cases')})`}
      >
        <div className="narrow:-mb-3 @2xl/area:mt-2">
          <OnwardLink onClick={onShowList}>{t('goToBase')}</OnwardLink>
        </div>
      </StatTile>
      <StatTile
        label={t('funnelSold')}
        value={shortMoney(funnel.soldTotal, '')}
        unit={t('currency')}
        note={`${t('realSalesActive')} - ${funnel.countSold} ${t('policies')}`}
      >
        <Pairs
          className="mb-1.5 narrow:*:flex-wrap narrow:*:gap-y-0 narrow:*:*:last:ml-auto"
          pairs={[
            funnel.countProcessing > 0 && [
              `${t('forecastInProcess')} - ${funnel.countProcessing} ${t('policies')}`,
              `+\u00a0${shortMoney(funnel.processingTotal, t('currency'))}`,
            ],
            [t('funnelConversion'), `${conversionRate}%`],
          ]}
        />
        <Progress value={conversionRate} label={t('funnelConversion')} />
      </StatTile>
    </>
  )
}

/**
 * `total` is shown as the estimate returns it, not added up from the lines below. Upfront and
 * monthly amounts keep their lines even at zero, while the portfolio fee has one only above zero.
 */
function Earnings({ buyers, isShown, rates, now }: Omit<Props, 'leads' | 'onShowList'> & { now: Date }) {
  const { t } = useText('dashboard')
  const { total, upfrontTotal, inkasoTotal, baseFee } = estimateMonthEarnings(buyers, rates, now, isShown)
  const withCurrency = (amount: number) => formatMoney(amount, t('currency'))

  return (
    <StatTile label={t('earnThisMonth')} value={formatMoney(total, '')} unit={t('currency')}>
      <Pairs
        pairs={[
          [t('upfront'), withCurrency(upfrontTotal)],
          [t('monthly'), withCurrency(inkasoTotal)],
          baseFee > 0 && [t('portfolioService'), withCurrency(baseFee)],
        ]}
      />
    </StatTile>
  )
}
