import { Check } from 'lucide-react'
import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import { TermsQuote } from '../TermsQuote'
import { ZnacznikOceny } from '../ZnacznikOceny'
import type { CasePart } from './casePart'

/** What each policy says of the event. On a personal claim it retells the illness, so only the agent sees it. */
export function ProtectionMap({ sprawa: { polisy = [], osobowa, zrodlo }, wlasciciel }: CasePart) {
  const { t } = useText('szkody')
  if (polisy.length === 0 || (osobowa && !wlasciciel)) return null

  return (
    <Section title={t('kreator.krok2')} className="mb-0 border-t border-b-0">
      <ul className="flex flex-col gap-3">
        {polisy.map(({ klucz, towarzystwo, produkt, numer, ocena, wybrana, cytat }, place) => (
          <li key={`${place} ${klucz}`} className="flex flex-col gap-1">
            <p className="flex flex-wrap items-center gap-x-2 font-semibold">
              {[towarzystwo, produkt].filter(Boolean).join(' ')}
              {/* Nobody has asked what the policy of a noted claim says. */}
              {zrodlo !== 'portfel_migracja' && <ZnacznikOceny ocena={ocena} />}
              {wybrana && <Check aria-label={t('sprawa.wybrana')} className="text-success-text" />}
            </p>
            {numer && <p className="caption num">{numer}</p>}
            {cytat && <TermsQuote cytat={cytat} />}
          </li>
        ))}
      </ul>
    </Section>
  )
}
