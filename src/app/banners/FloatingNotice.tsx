import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Icon } from '@/ui/icon'
import { IconButton } from '@/ui/IconButton'
import { IconTile } from '@/ui/IconTile'
import { Notice } from '@/ui/Notice'
import type { Tone } from '@/ui/tones'

interface Props {
  icon: Icon
  tone: Tone
  title: string
  /** A button between the text and the cross; under the text where it has no room. */
  action?: ReactNode
  closeLabel: string
  onClose: () => void
  children: ReactNode
}

/** A card beside the screen that stays until it is closed. It takes no focus and leaves open windows on top. */
export function FloatingNotice({ icon, tone, title, action, closeLabel, onClose, children }: Props) {
  return (
    <Notice>
      <aside
        role="status"
        aria-label={title}
        className="flex w-full max-w-xl animate-appear items-start gap-3 rounded-lg bg-raised p-3.5 shadow-pop"
      >
        <IconTile icon={icon} tone={tone} large />
        <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-2.5">
          <div className="max-h-[30dvh] min-w-0 flex-1 basis-64 overflow-y-auto text-sm wrap-break-word text-soft">
            <p className="text-base font-semibold text-text">{title}</p>
            {children}
          </div>
          {action}
        </div>
        <IconButton label={closeLabel} icon={X} size="sm" onClick={onClose} className="-mt-1.5 -mr-1.5 touch:-m-2.5" />
      </aside>
    </Notice>
  )
}
