import { Info } from 'lucide-react'
import type { ReactNode } from 'react'
import { Banner } from '@/ui/Banner'
import { useText } from '@/ui/useText'
import { type ClaimsViewer, useClaimsPilot } from '../claimsViewer'

interface Props extends ClaimsViewer {
  /** Only a client's adviser opens claim cases for him. */
  isOthersClient: boolean
  /** The buttons that add an entry to a person's claims. */
  children?: ReactNode
}

/** Whoever has claim cases opens those instead of adding entries to a policy. */
export function PodpowiedzPortfela({ isOthersClient, children, ...viewer }: Props) {
  const { t } = useText('szkody.portfel')
  if (!useClaimsPilot(viewer)) return children
  return <Banner icon={Info}>{isOthersClient ? t('podpowiedzZaDoradce') : t('podpowiedz')}</Banner>
}
