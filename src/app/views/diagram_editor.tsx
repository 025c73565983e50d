import { DiagramsScreen } from '@/diagrams/DiagramsScreen'
import type { BinderProps } from '../root'

export default function Diagrams({ root: { user, requestConfirm } }: BinderProps) {
  return <DiagramsScreen user={user} requestConfirm={requestConfirm} />
}
