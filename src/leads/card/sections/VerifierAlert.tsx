import { TriangleAlert } from 'lucide-react'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'
import type { CardProps, CardSection } from '../cardProps'

export default {
  place: 'top',
  order: 30,
  when: ({ lead }) => Boolean(lead.alertNote),
  Component: VerifierAlert,
} satisfies CardSection

/** What the exchange's verifier wants the buyer of this lead to know. */
function VerifierAlert({ lead }: CardProps) {
  const { t } = useText()
  return (
    <Banner tone="danger" icon={TriangleAlert} title={t('marketplace.importantAlert')}>
      {lead.alertNote}
    </Banner>
  )
}
