import { BiometricPrompt } from '@/auth/BiometricPrompt'
import { useFreeMoment } from '../derived/freeScreen'
import type { BinderProps } from '../root'

export default function BiometricOffer({ root }: BinderProps) {
  return useFreeMoment(root) && <BiometricPrompt user={root.user} />
}
