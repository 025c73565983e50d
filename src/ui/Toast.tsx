import { Check, Info, Sparkles, TriangleAlert, X } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import type { ToastMessage, ToastType } from '@/ui/toastMessage'
import { classes } from './classes'
import type { Icon } from './icon'
import { IconButton } from './IconButton'
import { LogoMark } from './LogoMark'
import { useText } from './useText'

const kinds: Record<ToastType, { icon: Icon; wordKey?: string; shownMs: number }> = {
  success: { icon: Check, wordKey: 'common.success', shownMs: 3000 },
  error: { icon: X, wordKey: 'common.error', shownMs: 6000 },
  warning: { icon: TriangleAlert, wordKey: 'toast.warning', shownMs: 4000 },
  info: { icon: Info, wordKey: 'toast.info', shownMs: 3000 },
  ai: { icon: Sparkles, shownMs: 3000 },
}

const leaveMs = 300

interface Props {
  toast: ToastMessage | null | undefined
  /** Called when the toast has left the screen. */
  onClose: () => void
}

/** The one toast of the page. */
export function Toast({ toast, onClose }: Props) {
  const [leavingToast, setLeavingToast] = useState<Props['toast']>(null)
  if (leavingToast && leavingToast !== toast) setLeavingToast(null)
  const leaving = Boolean(toast) && leavingToast === toast
  const close = useEffectEvent(onClose)

  useEffect(() => {
    if (!toast) return
    const finish = () => {
      setLeavingToast(null)
      close()
    }
    const timer = leaving
      ? setTimeout(finish, leaveMs)
      : setTimeout(() => setLeavingToast(toast), kinds[partsOf(toast).type].shownMs)
    return () => clearTimeout(timer)
  }, [toast, leaving])

  // The region is always there: screen readers announce only what arrives in one that they already know.
  // It keeps clear of the upper corners, where menus, crosses and main actions are.
  return (
    <div
      aria-live="polite"
      className="pointer-events-none @container fixed top-[max(0.5rem,env(safe-area-inset-top))] right-27 left-3 z-toast flex justify-center md:top-2 md:right-46 md:left-68"
    >
      {toast && <ToastCard toast={toast} leaving={leaving} onDismiss={() => setLeavingToast(toast)} />}
    </div>
  )
}

export function ToastCard({
  toast,
  leaving,
  onDismiss,
}: {
  toast: ToastMessage
  leaving?: boolean
  onDismiss: () => void
}) {
  const { t } = useText()
  const { type, title, message, stays } = partsOf(toast)
  const { icon: Sign, wordKey } = kinds[type]

  return (
    <div
      // One that stays is outside the region, where only an alert is announced.
      role={type === 'error' || stays ? 'alert' : 'status'}
      style={{ background: `var(--toast-${type})` }}
      className={classes(
        'pointer-events-auto relative flex w-full max-w-96 items-center gap-3.5 rounded-xl p-3 pr-10 text-white max-md:gap-2.5 max-md:p-2 max-md:pr-8 shadow-lg shadow-black/20',
        'transition duration-slow ease-out starting:-translate-y-3 starting:opacity-0',
        type === 'ai' && 'inset-ring inset-ring-white/20',
        leaving && '-translate-y-3 opacity-0',
      )}
    >
      <LogoMark size={40} className="max-md:size-7! @max-[11rem]:hidden">
        <span
          className={classes(
            'absolute -right-1.5 -bottom-1.5 grid size-5 place-items-center rounded-full',
            type === 'ai' ? 'bg-accent *:animate-pulse' : 'bg-black/80',
          )}
        >
          <Sign size={12} className="stroke-[2.4]" />
        </span>
      </LogoMark>
      <div className="min-w-0">
        <p className="text-2xs font-medium tracking-widest uppercase opacity-85">
          {title || (wordKey ? `KELVO: ${t(wordKey)}` : 'KELVO')}
        </p>
        <p className="text-sm font-semibold hyphens-auto wrap-anywhere whitespace-pre-line">{message}</p>
      </div>
      <IconButton
        label={t('kit.close')}
        icon={X}
        size="sm"
        onClick={onDismiss}
        className="absolute top-0.5 right-0.5 size-7! text-white/85 outline-white hover:bg-white/15 touch:after:absolute touch:after:-inset-2 md:top-1.5 md:right-1.5"
      />
    </div>
  )
}

function partsOf(toast: ToastMessage): { type: ToastType; title?: string; message: string; stays?: boolean } {
  if (typeof toast === 'string') return { type: 'ai', message: toast }
  return { ...toast, type: toast.type && toast.type in kinds ? toast.type : 'ai' }
}
