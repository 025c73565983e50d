import { CircleHelp, Plus, TriangleAlert } from 'lucide-react'
import { useId } from 'react'
import type { ConfirmRequest } from '@/ui/confirmRequest'
import { Button } from './Button'
import { classes } from './classes'
import { LogoMark } from './LogoMark'
import { Modal } from './Modal'
import { useText } from './useText'
import { waitingMark, writingField } from './useWaitingFocus'

interface Props extends ConfirmRequest {
  isOpen: boolean
  title?: string
}

/** The yes-or-no question. Only its buttons answer it, and its owner closes it. */
export function ConfirmModal(props: Props) {
  const {
    isOpen,
    title,
    message,
    type,
    confirmLabel,
    cancelLabel,
    alternativeLabel,
    onConfirm,
    onCancel,
    onAlternative,
  } = props
  const { t } = useText()
  const id = useId()
  if (!isOpen) return null

  const danger = type === 'danger'
  const Sign = danger ? TriangleAlert : CircleHelp

  return (
    <Modal
      role="alertdialog"
      // It may come while its reader dictates, and about something else.
      data-zostaw-mikrofon
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-message`}
      veilClassName="z-confirm items-center justify-center p-4 backdrop-blur-xs"
      className="window max-h-[90dvh] max-w-100 items-center rounded-xl px-6 pt-7 pb-4 text-center"
      firstFocus={(frame) => firstAnswer(frame, danger)}
    >
      <LogoMark size={56}>
        <span
          className={classes(
            'absolute -right-2 -bottom-2 grid size-6.5 place-items-center rounded-full border-2 border-raised text-white',
            danger ? 'bg-danger' : 'bg-accent',
          )}
        >
          <Sign size={13} strokeWidth={2.25} />
        </span>
      </LogoMark>
      <h2 id={`${id}-title`} className="mt-4.5 text-md font-semibold">
        {title ?? (danger ? t('confirm.attention') : t('confirm.decision'))}
      </h2>
      <p id={`${id}-message`} className="mt-1 mb-5 overflow-y-auto wrap-anywhere whitespace-pre-line text-muted">
        {message}
      </p>
      <div className="grid w-full gap-2">
        <Button block size="touch" variant={danger ? 'danger' : 'primary'} onClick={() => onConfirm()}>
          {confirmLabel || t('common.yes')}
        </Button>
        {alternativeLabel && (
          <Button block size="touch" icon={Plus} onClick={() => onAlternative?.()}>
            {alternativeLabel}
          </Button>
        )}
        <Button block size="touch" variant="ghost" onClick={() => onCancel?.()}>
          {cancelLabel || t('common.cancel')}
        </Button>
      </div>
    </Modal>
  )
}

/** A hasty Enter must not destroy anything, nor the next space of whoever was writing answer. */
function firstAnswer(frame: HTMLElement, danger: boolean): HTMLElement | null {
  if (document.activeElement?.matches(`${writingField}, [${waitingMark}]`)) return null
  return frame.querySelector(danger ? 'button:last-child' : 'button')
}
