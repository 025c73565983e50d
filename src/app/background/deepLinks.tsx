import { useDeepLinks } from '../navigation/useDeepLinks'
import type { BinderProps } from '../root'

export default function DeepLinks({ root }: BinderProps) {
  useDeepLinks(root)
  return null
}
