import { Paperclip } from 'lucide-react'
import { httpLink } from '@/core/texts/links'
import type { OfficeAttachment } from '@/core/records/secretariat'

/** Another account stored the address, so it opens only when it is one of the web. */
export function AttachmentLink({
  attachment,
}: {
  attachment: Pick<OfficeAttachment, 'name' | 'url'> | null | undefined
}) {
  const address = httpLink(attachment?.url)
  if (!attachment || !address) return null
  return (
    <a
      href={address}
      target="_blank"
      rel="noopener noreferrer"
      className="link inline-flex max-w-full items-center gap-1"
    >
      <Paperclip size={12} />
      <span className="truncate">{attachment.name}</span>
    </a>
  )
}
