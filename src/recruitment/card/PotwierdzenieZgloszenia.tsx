import { Mail } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { poprawnyEmail } from '@/core/contact/emails'
import type { Kandydat } from '@/core/records/recruitment'
import { mayBeConfirmed, wentElsewhere } from '@/core/recruitment/confirmation'
import { dataGodzinaPl } from '@/core/time/formatDates'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Spinner } from '@/ui/Spinner'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { opisEmailaPotwierdzenia } from '../candidateSummaries'
import { askRecruitment } from '../recruitmentCalls'

const tones: Record<string, Tone> = { ok: 'success', blad: 'warning' }

interface Props {
  candidate: Stored<Kandydat>
  onFault: (sentence: string) => void
}

/** How the mail that confirms the application fared, and the button for one that never went out. */
export function PotwierdzenieZgloszenia({ candidate, onFault }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const [isSending, setSending] = useState(false)
  const { id: kandydatId, email } = candidate
  const status = opisEmailaPotwierdzenia(candidate)
  const mayBeSent = poprawnyEmail(email) && mayBeConfirmed(candidate)
  const isElsewhere = wentElsewhere(candidate)
  const { adres } = candidate.emailPotwierdzenie ?? {}
  if (!status && !mayBeSent) return null

  async function wyslijPotwierdzenieKandydatowi() {
    const question = t('wyslacDoEMailZPotwierdzeniem', { a: email })
    if (!confirm(question)) return
    setSending(true)
    onFault('')
    const { fault } = await askRecruitment({ akcja: 'potwierdzenie', kandydatId }, t('nieUdaloSieWyslacEMaila'))
    if (fault) onFault(fault)
    else setAiToast({ type: 'success', message: t('eMailZPotwierdzeniemWyslany') })
    setSending(false)
  }

  return (
    <Banner
      tone={isElsewhere ? 'warning' : ((status && tones[status.ton]) ?? 'neutral')}
      icon={status?.ton === 'czeka' ? Spinner : status?.ton === 'ok' || status?.ton === 'blad' ? undefined : Mail}
      action={
        mayBeSent && (
          <Button size="sm" busy={isSending} onClick={() => void wyslijPotwierdzenieKandydatowi()}>
            {t(status?.ton === 'blad' ? 'wyslijPonownie' : 'wyslijPotwierdzenie')}
          </Button>
        )
      }
    >
      {[status?.opis ?? t('eMailZPotwierdzeniemNieByl'), dataGodzinaPl(status?.kiedy)].filter(Boolean).join(' ')}
      {status?.ton === 'ok' && adres && t('naEmail', { a: adres })}
      {isElsewhere && email && `. ${t('terazMaAdres', { a: email })}`}
    </Banner>
  )
}

export function StatusPotwierdzenia({ status }: { status: Kandydat['emailPotwierdzenie'] }) {
  const { t } = useText('sek.PanelRekrutacja')
  switch (status?.stan) {
    case undefined:
      return null
    case 'wyslany':
      return (
        <p className="text-success-text">{t('eMailZPotwierdzeniemWyslany2', { a: dataGodzinaPl(status.kiedy) })}</p>
      )
    case 'blad':
      return <p className="text-warning-text">{t('blad', { a: status.kod || t('slowoBlad') })}</p>
    default:
      return <p>{t('eMailZPotwierdzeniemWysylam')}</p>
  }
}
