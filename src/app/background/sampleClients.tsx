import { useSampleClients } from '../handlers/useSampleClients'
import type { BinderProps } from '../root'

export default function SampleClients({ root }: BinderProps) {
  useSampleClients(root.user, root.setAiToast)
  return null
}
