import { BiometricPrompt } from '@/auth/BiometricPrompt'
import type { BinderProps } from '../root'

export default function BiometricOffer({ root }: BinderProps) {
  return <BiometricPrompt user={root.user} />
}
