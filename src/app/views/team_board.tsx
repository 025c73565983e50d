import { DevBoard } from '@/office/board/DevBoard'
import { Page } from '@/ui/Page'
import type { BinderProps } from '../root'

export default function TeamBoard({ root }: BinderProps) {
  const { user, allUsersDisplayList, requestConfirm } = root
  return (
    <Page>
      <DevBoard user={user} coworkers={allUsersDisplayList} requestConfirm={requestConfirm} />
    </Page>
  )
}
