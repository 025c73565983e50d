import { X } from 'lucide-react'
import type { ReactNode } from 'react'
import { classes } from '@/ui/classes'
import type { Icon } from '@/ui/icon'
import { IconButton } from '@/ui/IconButton'
import { IconTile } from '@/ui/IconTile'
import type { Tone } from '@/ui/tones'

const places = {
  top: 'top-4 max-w-lg max-md:top-[calc(5rem+env(safe-area-inset-top))]',
  corner: 'top-4 max-w-sm max-md:top-[calc(5rem+env(safe-area-inset-top))] md:mr-1',
  bottom: 'bottom-[max(1rem,env(safe-area-inset-bottom))] max-w-xl',
}

interface Props {
  place: keyof typeof places
  icon: Icon
  tone: Tone
  title: string
  /** A button between the text and the cross; under the text where it has no room. */
  action?: ReactNode
  closeLabel: string
  onClose: () => void
  children: ReactNode
}

/** A card over the page that stays until it is closed. It takes no focus and leaves open windows on top. */
export function FloatingNotice({ place, icon, tone, title, action, closeLabel, onClose, children }: Props) {
  return (
    <aside
      role="status"
      aria-label={title}
      className={classes(
        'fixed inset-x-3 z-header mx-auto flex animate-appear items-start gap-3 rounded-lg bg-raised p-3.5 shadow-pop',
        places[place],
      )}
    >
      <IconTile icon={icon} tone={tone} large />
      <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-2.5">
        <div className="max-h-[50dvh] min-w-0 flex-1 basis-64 overflow-y-auto text-sm wrap-break-word text-soft">
          <p className="text-base font-semibold text-text">{title}</p>
          {children}
        </div>
        {action}
      </div>
      <IconButton label={closeLabel} icon={X} size="sm" onClick={onClose} className="-mt-1.5 -mr-1.5 max-md:-m-2.5" />
    </aside>
  )
}
