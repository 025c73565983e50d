import { Lock } from 'lucide-react'
import { formatLongDay } from '@/core/time/formatDates'
import { languageOf } from '@/core/texts/languages'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { AgencyLogo } from './AgencyLogo'
import { isBiometricSupported, type NamedUser } from './biometrics'
import type { UnlockResult } from './lock/AutoLock'
import { BiometricUnlock } from './lock/BiometricUnlock'
import { Cover } from './lock/Cover'
import { PinPad } from './lock/PinPad'
import { type PinLock, usePinEntry } from './lock/usePinEntry'
import { pinLength } from './pin'

const wording = {
  unlock: { title: 'lock.title.unlock', subtitle: 'lock.subtitle.unlock' },
  setup1: { title: 'lock.title.setup1', subtitle: 'lock.subtitle.setup1' },
  setup2: { title: 'lock.title.setup2', subtitle: 'lock.subtitle.setup2' },
}

interface Props extends PinLock {
  user: NamedUser & { name?: string }
  onUnlockBiometric?: () => Promise<UnlockResult>
}

export function LockScreen({ user, onUnlockBiometric, ...lock }: Props) {
  const { t } = useText()
  const pin = usePinEntry(lock)
  const { title, subtitle } = wording[pin.mode]
  const name = user.name || user.displayName || user.email || '?'
  const offersBiometrics = pin.mode === 'unlock' && !pin.isOutOfAttempts && isBiometricSupported()

  function handleKey(event: KeyboardEvent) {
    // No shortcut or window of the app beneath may hear it.
    event.stopPropagation()
    if (event.key === 'Escape') event.preventDefault()
    else if (event.key === 'Backspace') pin.removeDigit()
    else if (/^\d$/.test(event.key)) pin.addDigit(event.key)
  }

  return (
    <Cover label={t(title)} onKey={handleKey} className="bg-canvas backdrop:bg-canvas">
      <AgencyLogo alt="KELVO" />
      <Clock />
      <p className="flex max-w-full items-center gap-2.5 font-medium">
        <Avatar name={[...name][0]} active />
        <span className="truncate">{name}</span>
      </p>
      <div aria-live="polite">
        <h1 className="flex items-center justify-center gap-2 font-semibold">
          <Lock />
          {t(title)}
        </h1>
        <p className="caption">{t(subtitle)}</p>
      </div>
      <Dots filled={pin.digitCount} />
      <p role="alert" className="min-h-4 text-xs text-danger-text">
        {pin.message}
      </p>
      <div aria-busy={!pin.isReady}>
        <PinPad
          takesDigits={pin.takesDigits}
          isEmpty={pin.digitCount === 0}
          onDigit={pin.addDigit}
          onBackspace={pin.removeDigit}
        />
      </div>
      <div className="flex max-w-full flex-col items-center gap-1">
        {offersBiometrics && onUnlockBiometric && (
          <BiometricUnlock user={user} onUnlock={onUnlockBiometric} onMessage={pin.setMessage} />
        )}
        {pin.mode === 'unlock' ? (
          <Button variant="ghost" size="touch" onClick={() => lock.onLogout()}>
            {t('lock.logout')}
          </Button>
        ) : (
          <Button variant="ghost" size="touch" onClick={() => lock.onUnlock('')}>
            {t('lock.skipPinSetup')}
          </Button>
        )}
      </div>
    </Cover>
  )
}

function Clock() {
  const { language } = useText()
  const { locale } = languageOf(language)
  const now = useNow(1000)
  return (
    <p className="text-muted">
      <b className="num block text-[2.75rem] leading-12 tracking-[-0.03em] text-text">
        {now.toLocaleTimeString(locale, { hour: '2-digit', minute: '2-digit' })}
      </b>
      {formatLongDay(now, language)}
    </p>
  )
}

function Dots({ filled }: { filled: number }) {
  const { t } = useText('lock')
  return (
    <p role="img" aria-label={t('digitsTyped', { typed: filled, all: pinLength })} className="flex gap-3.5">
      {Array.from({ length: pinLength }, (_, place) => (
        <i
          key={place}
          className={classes('size-3 rounded-full', place < filled ? 'bg-accent' : 'border-[1.5px] border-line-field')}
        />
      ))}
    </p>
  )
}
