import { type ReactNode, useId } from 'react'
import type { Icon } from '@/ui/icon'
import { IconTile } from '@/ui/IconTile'
import { Modal } from '@/ui/Modal'
import type { Tone } from '@/ui/tones'

interface Props {
  icon: Icon
  tone: Tone
  caption?: string
  title: string
  text: string
  /** Drawn one under the other; the first gets the focus. */
  buttons: ReactNode
  /** Without it only the buttons lead out. */
  onDismiss?: () => void
  children?: ReactNode
}

/** Something that must be settled before the work goes on. It lies above all other windows. */
export function NoticeWindow({ icon, tone, caption, title, text, buttons, onDismiss, children }: Props) {
  const id = useId()

  return (
    <Modal
      role="alertdialog"
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-text`}
      data-kind="dialog"
      veilClassName="z-confirm items-end justify-center backdrop-blur-sm md:items-center md:p-4"
      className="window pb-[env(safe-area-inset-bottom)] md:max-w-110"
      firstFocus={(window) => window.querySelector('footer button')}
      onDismiss={onDismiss}
    >
      <div className="min-h-0 space-y-3 overflow-y-auto p-5 pb-0">
        <header className="flex items-center gap-3">
          <IconTile icon={icon} tone={tone} large />
          <div className="min-w-0">
            {caption && <p className="caption">{caption}</p>}
            <h2 id={`${id}-title`} className="text-md font-semibold">
              {title}
            </h2>
          </div>
        </header>
        <p id={`${id}-text`} className="text-soft">
          {text}
        </p>
        {children}
      </div>
      <footer className="grid flex-none gap-2 p-5">{buttons}</footer>
    </Modal>
  )
}
