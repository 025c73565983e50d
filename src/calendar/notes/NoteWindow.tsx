/*
 * Wraps Modal in one of two frames: a dialog that sits at the bottom of narrow screens and in the
 * middle from the md width up, or a full screen padded by the device's safe areas. Without
 * fullScreen the dialog is used.
 */
import type { ReactNode } from 'react'
import { Modal } from '@/ui/Modal'

interface Props {
  label: string
  fullScreen?: boolean
  onEscape: () => void
  children: ReactNode
}

const frames = {
  window: {
    'data-kind': 'dialog',
    veilClassName: 'z-dialog items-end justify-center md:items-center md:p-4',
    className: 'window overflow-clip max-md:pb-[env(safe-area-inset-bottom)] md:max-w-160',
  },
  fullScreen: {
    veilClassName: 'z-dialog',
    className: 'window pt-[env(safe-area-inset-top)] pb-[env(safe-area-inset-bottom)]',
  },
}

/** A window that a note fills with its own colour, header and footer. */
export function NoteWindow({ label, fullScreen, onEscape, children }: Props) {
  return (
    <Modal {...frames[fullScreen ? 'fullScreen' : 'window']} ignoresVeil aria-label={label} onDismiss={onEscape}>
      {children}
    </Modal>
  )
}
