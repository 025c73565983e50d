import { Building2, Megaphone } from 'lucide-react'
import { httpLink } from '@/core/texts/links'
import { companyChannelId, officeChannelId } from '@/core/records/messages'
import { Avatar } from '@/ui/Avatar'
import { classes } from '@/ui/classes'
import { IconTile } from '@/ui/IconTile'

interface Props {
  name: string
  avatarUrl?: string | null
  /** Of a conversation; a channel has a sign of its own. */
  id?: string
  isOnline?: boolean
  large?: boolean
}

export function ChatAvatar({ name, avatarUrl, id, isOnline, large }: Props) {
  const isChannel = id === officeChannelId || id === companyChannelId
  const picture = httpLink(avatarUrl)
  const size = large ? 'size-20' : 'size-10'
  return (
    <span className={classes('relative flex-none', size)}>
      {isChannel ? (
        <IconTile round large icon={id === officeChannelId ? Building2 : Megaphone} tone="accent" />
      ) : picture ? (
        <img src={picture} alt="" className={classes('rounded-full object-cover', size)} />
      ) : (
        <Avatar size="lg" name={name} className={large ? 'size-20! text-2xl!' : ''} />
      )}
      {isOnline && !isChannel && (
        <span className="absolute right-0 bottom-0 size-3 rounded-full border-2 border-raised bg-success" />
      )}
    </span>
  )
}
