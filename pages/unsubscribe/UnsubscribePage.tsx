import { CircleCheck, Mail } from 'lucide-react'
import { type FormEvent, useEffect, useRef, useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { websiteUrl } from '@/core/settings'
import { callFunction } from '@/platform/callFunction'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { GateCard } from '@/ui/GateCard'
import { Loading } from '@/ui/Loading'
import { LogoMark } from '@/ui/LogoMark'
import { TextInput } from '@/ui/TextInput'
import { useCountdown } from '@/ui/useCountdown'
import { useText } from '@/ui/useText'

type UnsubscribeState = 'idle' | 'processing' | 'success' | 'error'

const farewellSeconds = 7

async function unsubscribe(email: string, sig: string): Promise<UnsubscribeState> {
  try {
    const { ok, status } = await callFunction(
      'wypiszZMailingu',
      { email: toLowerTrimmed(email), sig },
      { withoutSignIn: true },
    )
    if (!ok) throw new Error(`HTTP ${status}`)
    return 'success'
  } catch (error) {
    console.error('Unsubscribe error:', error)
    return 'error'
  }
}

/** `email` and `sig` are those of the link in the mail. A usable address is taken off the list without a click. */
export function UnsubscribePage({ email, sig }: { email: string; sig: string }) {
  const { t } = useText('sek.UnsubscribePage')
  const isLinkUsable = email.includes('@')
  const [state, setState] = useState<UnsubscribeState>(isLinkUsable ? 'processing' : 'idle')
  const [typed, setTyped] = useState('')
  const hasFollowedLink = useRef(false)

  useEffect(() => {
    if (!isLinkUsable || hasFollowedLink.current) return
    hasFollowedLink.current = true
    void unsubscribe(email, sig).then(setState)
  }, [isLinkUsable, email, sig])

  async function handleSubmit(event: FormEvent) {
    event.preventDefault()
    setState('processing')
    setState(await unsubscribe(typed, sig))
  }

  if (state === 'processing') return <Loading text={t('weryfikacjaDanych')} className="min-h-dvh bg-canvas" />
  if (state === 'success') return <Farewell />

  return (
    <GateCard mark={<LogoMark size={48} />} title={t('rezygnacjaZOfert')} text={t('wpiszAdresEMailAbyTrwale')}>
      <form noValidate onSubmit={handleSubmit} className="flex flex-col gap-3">
        <TextInput
          type="email"
          autoComplete="email"
          autoFocus
          size="touch"
          icon={Mail}
          aria-label={t('twojAdresEMail')}
          placeholder={t('twojAdresEMail')}
          value={typed}
          onChange={setTyped}
        />
        <Button type="submit" variant="primary" size="touch" block disabled={!typed.includes('@')}>
          {t('zatwierdzamWypisanie')}
        </Button>
      </form>
      {state === 'error' && <Banner tone="danger">{t('bladPolaczeniaSprobujPozniej')}</Banner>}
      <p className="caption">{t('zablokowanieAdresuJestNatychmiastoweITrw')}</p>
    </GateCard>
  )
}

function Farewell() {
  const { t } = useText('sek.UnsubscribePage')
  return (
    <GateCard
      mark={<LogoMark size={48} />}
      title={
        <span className="flex items-center gap-2">
          <CircleCheck size={20} className="text-success-text" />
          {t('adresZastrzezony')}
        </span>
      }
      text={
        <>
          {t('pomyslnieUsunietoTwojEMailZ')}
          <br />
          {t('nieBedzieszJuzOtrzymywacOdNas')}
        </>
      }
    >
      {websiteUrl && <LeavingSoon />}
    </GateCard>
  )
}

function LeavingSoon() {
  const { t } = useText('sek.UnsubscribePage')
  const [secondsLeft] = useCountdown(farewellSeconds)

  useEffect(() => {
    if (secondsLeft === 0) location.assign(websiteUrl)
  }, [secondsLeft])

  // One text: of several, none would change any more on a page that the browser has translated.
  return <p className="caption num">{`${t('przekierowanieZa')} ${secondsLeft}s`}</p>
}
