import { Download, QrCode, Send } from 'lucide-react'
import { useEffect, useState } from 'react'
import { adresFormularzaKlienta, adresStrefyPolecajacego, pelneImie } from '@/core/referrers/referrers'
import { dataPl } from '@/core/time/formatDates'
import { qrCodePng } from '@/platform/qrCode'
import { clickHiddenLink } from '@/platform/systemLinks'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { copyText } from '@/ui/copyText'
import { useLatest } from '@/ui/useLive'
import type { Polecajacy } from '../figures/referralStatistics'
import { useEtykietyPolecajacych } from '../useEtykietyPolecajacych'
import { OknoZaproszeniaDoStrefy } from './OknoZaproszeniaDoStrefy'

interface Props {
  polecajacy: Polecajacy
  odswiezPoZmianie: () => void
}

const qrSide = 480

/** The links of a referrer: his own zone, and the form on which his clients leave their contact. */
export function KartaStrefyPolecajacego({ polecajacy, odswiezPoZmianie }: Props) {
  const { T } = useEtykietyPolecajacych()
  const [qr, setQr] = useState<{ link: string; image: string } | null>(null)
  const [message, setMessage] = useState('')
  const [isInviting, setIsInviting] = useState(false)
  const latest = useLatest()
  const { kod, status, zaproszenie, ostatnieLogowanie } = polecajacy
  const clientLink = kod ? adresFormularzaKlienta(kod) : ''

  useEffect(() => {
    if (!clientLink) return
    latest(qrCodePng(clientLink, qrSide)).then(
      (image) => setQr({ link: clientLink, image }),
      () => setQr({ link: clientLink, image: '' }),
    )
  }, [clientLink, latest])

  if (!kod) return null
  const zoneLink = adresStrefyPolecajacego(kod)
  const image = qr?.link === clientLink ? qr.image : ''
  const invited = dataPl(zaproszenie?.kiedy)
  const signedIn = dataPl(ostatnieLogowanie)

  async function copy(link: string) {
    setMessage(T((await copyText(link)) ? 'linkSkopiowany' : 'kopiowanieBlad'))
  }

  function download() {
    const name = pelneImie(polecajacy).replace(/\s+/g, '-').toLowerCase()
    clickHiddenLink({ href: image, download: `kod-qr-${name}.png` })
  }

  return (
    <Card title={T('strefaTytul')} text={T('strefaOpis')}>
      <p className="caption">{T('linkStrefy')}</p>
      <p className="text-sm break-all select-all">{zoneLink}</p>
      <div className="mt-2 flex flex-wrap gap-2">
        <Button size="sm" onClick={() => copy(zoneLink)}>
          {T('kopiujLink')}
        </Button>
        {status !== 'zakonczony' && status !== 'wstrzymany' && (
          <Button size="sm" variant="primary" icon={Send} onClick={() => setIsInviting(true)}>
            {T('wyslijZaproszenie')}
          </Button>
        )}
      </div>
      {invited && <p className="caption mt-2">{T('zaproszenieOstatnie', { kiedy: invited })}</p>}
      {signedIn && <p className="caption mt-1">{T('ostatnieLogowanie', { kiedy: signedIn })}</p>}

      <div className="mt-4 flex flex-wrap gap-4 border-t pt-4">
        <div className="min-w-0 flex-1 basis-56">
          <h3 className="flex items-center gap-2 font-semibold">
            <QrCode className="text-muted" />
            {T('linkKlienta')}
          </h3>
          <p className="mt-1 text-sm text-muted">{T('linkKlientaOpis')}</p>
          <p className="mt-2 text-sm break-all select-all">{clientLink}</p>
          <div className="mt-2 flex flex-wrap gap-2">
            <Button size="sm" onClick={() => copy(clientLink)}>
              {T('kopiujLink')}
            </Button>
            <Button size="sm" icon={Download} disabled={!image} onClick={download}>
              {T('pobierzQr')}
            </Button>
          </div>
        </div>
        {image && <img src={image} alt="QR" className="size-32 rounded-md border" />}
      </div>
      <p role="status" className="mt-2 text-sm empty:hidden">
        {message || (qr?.link === clientLink && !image && T('qrBlad'))}
      </p>
      {isInviting && (
        <OknoZaproszeniaDoStrefy
          polecajacy={polecajacy}
          zamknij={() => setIsInviting(false)}
          poZapisie={odswiezPoZmianie}
        />
      )}
    </Card>
  )
}
