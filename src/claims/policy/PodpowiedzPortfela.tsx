import { Info } from 'lucide-react'
import type { ReactNode } from 'react'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'
import { type ClaimsViewer, useClaimsPilot } from '../claimsViewer'

interface Props extends ClaimsViewer {
  /** The buttons that add an entry to a person's claims. */
  children?: ReactNode
}

/** Whoever has claim cases opens those instead of adding entries to a policy. */
export function PodpowiedzPortfela({ children, ...viewer }: Props) {
  const { t } = useText('szkody.portfel')
  return useClaimsPilot(viewer) ? <Banner icon={Info}>{t('podpowiedz')}</Banner> : children
}
