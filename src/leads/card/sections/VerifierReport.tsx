import { Section } from '@/ui/Section'
import { useText } from '@/ui/useText'
import type { CardProps, CardSection } from '../cardProps'
import { opensUnfolded } from '../opensUnfolded'

export default {
  place: 'left',
  order: 105,
  when: ({ lead }) => Boolean(lead.verifiedDesc?.trim()) && !lead.isMaskedByRodo,
  Component: VerifierReport,
} satisfies CardSection

/** What the exchange's verifier learned before the client was bought. */
function VerifierReport({ lead }: CardProps) {
  const { t } = useText()
  return (
    <Section title={t('marketplace.interviewReport')} defaultOpen={opensUnfolded()}>
      <p className="text-sm wrap-anywhere whitespace-pre-line text-soft">{lead.verifiedDesc}</p>
    </Section>
  )
}
