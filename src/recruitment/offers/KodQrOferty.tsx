import { Download, Printer } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { OfertaPracy } from '@/core/records/recruitment'
import { linkOfertyPracy } from '@/core/recruitment/jobLink'
import { isLocalAddress } from '@/core/texts/links'
import { qrCodePng } from '@/platform/qrCode'
import { saveBase64File } from '@/platform/saveFile'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { LocalLinksNotice } from '@/ui/LocalLinksNotice'
import { Spinner } from '@/ui/Spinner'
import { useText } from '@/ui/useText'
import { drukujPlakat, qrFileName } from './offerPoster'

const side = 640

/** The offer's link for paper: what comes through it is counted apart. */
export function KodQrOferty({
  offer,
  logo,
  onClose,
}: {
  offer: Stored<OfertaPracy>
  logo: string
  onClose: () => void
}) {
  const { t } = useText('sek.PanelRekrutacja')
  const link = linkOfertyPracy(offer.id, 'qr')
  const [code, setCode] = useState('')
  const [fault, setFault] = useState<'code' | 'window' | null>(null)

  useEffect(() => {
    let isShown = true
    qrCodePng(link, side).then(
      (picture) => isShown && setCode(picture),
      (error: unknown) => {
        console.warn('[QR]', error)
        if (isShown) setFault('code')
      },
    )
    return () => {
      isShown = false
    }
  }, [link])

  return (
    <Dialog
      size="sm"
      title={t('kodQrOferty')}
      subtitle={[offer.tytul, offer.miasto].filter(Boolean).join(', ')}
      onClose={onClose}
      footer={
        <>
          <Button
            size="lg"
            icon={Download}
            disabled={!code}
            onClick={() => saveBase64File(qrFileName(offer.tytul), code.split(',')[1], 'image/png')}
          >
            {t('obrazekPng')}
          </Button>
          <Button
            size="lg"
            variant="primary"
            icon={Printer}
            disabled={!code}
            onClick={() => setFault(drukujPlakat(offer, { logo, code, link }) ? null : 'window')}
          >
            {t('drukujPlakatA4')}
          </Button>
        </>
      }
    >
      <div className="mx-auto grid aspect-square w-64 place-items-center rounded-lg border bg-white">
        {code ? <img src={code} alt={t('kodQrOferty')} className="w-full" /> : <Spinner size={24} />}
      </div>
      {isLocalAddress(link) ? (
        <LocalLinksNotice />
      ) : (
        <p className="text-sm text-muted">{t('doWydrukowaniaNaUlotcePlakacieW')}</p>
      )}
      {fault && (
        <Banner tone="danger">
          {t(fault === 'code' ? 'nieUdaloSieUtworzycKoduQr' : 'przegladarkaZablokowalaNoweOknoZezwolNa')}
        </Banner>
      )}
    </Dialog>
  )
}
