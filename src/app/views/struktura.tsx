import { StrukturaDyrektorView } from '@/teams/structure/StrukturaDyrektorView'
import { Skeleton } from '@/ui/Skeleton'
import { structureBinders } from '../binders/binderTables'
import { guestPieces } from '../binders/guestPieces'
import type { BinderProps } from '../root'

export default function Structure({ root }: BinderProps) {
  const { user, userOrgId, handleViewChange } = root
  const strukturaId = user.strukturaId ?? ''

  return (
    <StrukturaDyrektorView
      user={user}
      userOrgId={userOrgId}
      guestsOf={(biura) => guestPieces(structureBinders, { root, strukturaId, biura }, <Skeleton />)}
      onPowrot={() => handleViewChange('dashboard')}
    />
  )
}
