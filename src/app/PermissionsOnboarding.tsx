import { ArrowRight, Bell, Contact, MessageCircle, Mic } from 'lucide-react'
import { useState } from 'react'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { IconTile } from '@/ui/IconTile'
import { toggled } from '@/ui/option'
import { Switch } from '@/ui/Switch'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'

/** In the order in which the phone asks. */
const consents = [
  {
    request: 'requestContacts',
    icon: Contact,
    titleKey: 'sek.PermissionsOnboarding.contacts',
    textKey: 'sek.PermissionsOnboarding.contactsText',
  },
  {
    request: 'requestNotifications',
    icon: Bell,
    titleKey: 'sek.PermissionsOnboarding.notifications',
    textKey: 'sek.PermissionsOnboarding.notificationsText',
  },
  {
    request: 'requestMicrophone',
    icon: Mic,
    titleKey: 'sek.PermissionsOnboarding.microphone',
    textKey: 'sek.PermissionsOnboarding.microphoneText',
  },
  {
    request: 'requestCallerOverlay',
    icon: MessageCircle,
    titleKey: 'sek.PermissionsOnboarding.callerOverlay',
    textKey: 'sek.PermissionsOnboarding.callerOverlayText',
  },
] as const

type RequestName = (typeof consents)[number]['request']
type Props = Record<RequestName, () => Promise<unknown>> & { onFinish: () => void }

/** The phone app's first run: which of the phone's permissions to ask for. */
export function PermissionsOnboarding({ onFinish, ...requests }: Props) {
  const { t } = useText()
  const [declined, setDeclined] = useState<RequestName[]>([])
  const [busy, run] = useBusy()

  async function askOneByOne() {
    for (const { request } of consents) if (!declined.includes(request)) await requests[request]()
  }

  return (
    <Dialog
      title={t('sek.PermissionsOnboarding.witajWKelvo')}
      footer={
        <>
          <Button size="lg" variant="ghost" disabled={busy} onClick={() => onFinish()}>
            {t('sek.PermissionsOnboarding.pominNaRazie')}
          </Button>
          <Button
            size="lg"
            variant="primary"
            iconEnd={busy ? undefined : ArrowRight}
            disabled={busy}
            onClick={() => void run(() => askOneByOne().then(onFinish, onFinish))}
          >
            {busy ? t('sek.PermissionsOnboarding.konfiguruje') : t('sek.PermissionsOnboarding.dalej')}
          </Button>
        </>
      }
    >
      <p className="text-soft">{t('sek.PermissionsOnboarding.zaznaczNaCoSieZgadzasz')}</p>
      {consents.map(({ request, icon, titleKey, textKey }) => (
        <div key={request} className="flex items-start gap-3 border-t pt-4 *:last:flex-1">
          <IconTile icon={icon} tone={declined.includes(request) ? 'neutral' : 'accent'} large />
          <Switch
            label={t(titleKey)}
            hint={t(textKey)}
            checked={!declined.includes(request)}
            disabled={busy}
            onChange={() => setDeclined(toggled(declined, request))}
          />
        </div>
      ))}
    </Dialog>
  )
}
