import { WejsciePaneluMenadzera } from '@/teams/WejsciePaneluMenadzera'
import { Skeleton } from '@/ui/Skeleton'
import { teamBinders } from '../binders/binderTables'
import { guestPieces } from '../binders/guestPieces'
import type { BinderProps } from '../root'

export default function ManagerPanel({ root }: BinderProps) {
  const { user, userOrgId } = root

  return (
    <WejsciePaneluMenadzera
      user={user}
      userOrgId={userOrgId}
      guestsOf={(team) => guestPieces(teamBinders, { root, team }, <Skeleton />)}
    />
  )
}
