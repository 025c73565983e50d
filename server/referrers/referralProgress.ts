// What a change of the client's card means for his referral: the stage that the referrer sees, and his reward.
import { formatKwotyZl, zaokraglij2 } from '@/core/formatAmounts'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { estimateCommission, isGroupClient } from '@/core/policies/policies'
import { lastSale } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'
import type { EtapPolecenia, Naliczenie, Polecenie, WynagrodzeniePolecajacego } from '@/core/records/referrer'
import type { FinancialPreferences } from '@/core/records/user'
import { pelneZdanieWynagrodzenia, rewardValue } from '@/core/referrers/referrerTerms'
import { nowIso } from '@/core/time/today'

const stages: Record<string, EtapPolecenia | undefined> = {
  Nowy: 'przyjete',
  'W obsłudze': 'przyjete',
  Umówiony: 'spotkanie',
  'Spotkanie odbyte': 'spotkanie',
  [statusSprzedana]: 'sprzedane',
  Niezainteresowany: 'nie_doszlo',
  Rezygnacja: 'nie_doszlo',
  Archiwum: 'nie_doszlo',
}

/** A sale stays one when the client's card is put away afterwards. */
export function stageOf({ status = 'Nowy', deleted }: LeadFields, isGone = deleted): EtapPolecenia {
  const stage = stages[status] ?? 'w_kontakcie'
  return isGone && stage !== 'sprzedane' ? 'nie_doszlo' : stage
}

interface Sale {
  premium: number
  /** Null when nobody can know it yet. */
  commission: number | null
}

export function saleOf(lead: LeadFields, prefs: FinancialPreferences | undefined): Sale {
  const { policy, premium = 0 } = lastSale(lead) ?? {}
  const { type, amount } = estimateCommission(policy ?? {}, { isGroup: isGroupClient(lead), prefs })
  // One that comes with every instalment has no sum.
  return { premium, commission: type === 'upfront' && amount > 0 ? amount : null }
}

function rewardFor(terms: WynagrodzeniePolecajacego, { premium, commission }: Sale): number | null {
  const value = rewardValue(terms) ?? 0
  switch (terms.typ) {
    case 'kwota_za_sprzedaz':
      return value
    case 'procent_skladki':
      return premium > 0 ? zaokraglij2((premium * value) / 100) : null
    case 'procent_prowizji':
      return commission && zaokraglij2((commission * value) / 100)
    default:
      return null
  }
}

/** What is approved, paid or rejected stays, also when a sale is undone and made again. */
function accrualAfter({ naliczenie, warunki }: Polecenie, sale: Sale | null): Naliczenie | undefined {
  const isOpen = !naliczenie || naliczenie.status === 'brak' || naliczenie.status === 'do_zatwierdzenia'
  if (!isOpen || warunki.typ === 'kwota_za_kontakt') return naliczenie
  if (!sale) return { status: 'brak', kwota: null }
  const premium = sale.premium > 0 ? `składka roczna ${formatKwotyZl(sale.premium)}` : ''
  return {
    status: 'do_zatwierdzenia',
    kwota: rewardFor(warunki, sale),
    podstawa: [pelneZdanieWynagrodzenia(warunki), premium].filter(Boolean).join('; '),
    kiedy: nowIso(),
    kto: 'KELVO',
  }
}

/** Null when nothing changes. A sale whose premium comes later is reckoned again, until the reward is decided. */
export function referralAfter(
  referral: Polecenie,
  stage: EtapPolecenia,
  saleIfSold: () => Sale,
): Partial<Polecenie> | null {
  const isSold = stage === 'sprzedane'
  const isNewStage = referral.etapDlaPolecajacego !== stage
  if (!isNewStage && !(isSold && !referral.skladka)) return null
  const sale = isSold ? saleIfSold() : null
  if (!isNewStage && !sale?.premium) return null
  return {
    etapDlaPolecajacego: stage,
    sprzedanoKiedy: isSold ? (isNewStage ? nowIso() : referral.sprzedanoKiedy) : null,
    skladka: sale && zaokraglij2(sale.premium),
    naliczenie: accrualAfter(referral, sale),
  }
}
