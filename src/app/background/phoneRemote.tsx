import { useEffect, useEffectEvent } from 'react'
import { translate } from '@/core/texts/text'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { listenRemoteSignals } from '@/leads/contact/listenRemoteSignals'
import { db } from '@/platform/database'
import { askWhenTapIsMissing, type TapQuestion } from '@/platform/systemLinks'
import type { BinderProps } from '../root'

function questionAbout(address: string): string {
  const [, scheme, numer] = /^(\w+):([^?]*)/.exec(address) ?? []
  return scheme === 'sms'
    ? translate('sek.PilotKontakt.otworzycSms', { numer: formatPhone(numer) })
    : translate('sek.PilotKontakt.zadzwonicTeraz', { numer: formatPhone(numer) })
}

export default function PhoneRemote({ root }: BinderProps) {
  const { uid } = root.user
  const ask = useEffectEvent<TapQuestion>((address, open, decline, until) =>
    root.requestConfirm(questionAbout(address), open, 'question', decline, undefined, until),
  )
  useEffect(() => askWhenTapIsMissing((...question) => ask(...question)), [])
  useEffect(() => listenRemoteSignals(db, uid), [uid])
  return null
}
