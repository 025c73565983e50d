import { DecisionsBar } from '@/secretariat/bars/DecisionsBar'
import type { BinderProps } from '../root'

export default function Decisions({ root }: BinderProps) {
  const { user, openSecretariat } = root
  return <DecisionsBar user={user} onGoToRequests={() => openSecretariat('requests')} />
}
