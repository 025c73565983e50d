import { ExternalLink, Megaphone, Pencil, Plus, Power, QrCode } from 'lucide-react'
import { useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { Organization } from '@/core/records/organization'
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import type { SessionUser } from '@/core/records/user'
import { linkOfertyPracy } from '@/core/recruitment/jobLink'
import { isLocalAddress } from '@/core/texts/links'
import { dataPl } from '@/core/time/formatDates'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { CopyButton } from '@/ui/CopyButton'
import { EmptyState } from '@/ui/EmptyState'
import { LinkButton } from '@/ui/LinkButton'
import { LocalLinksNotice } from '@/ui/LocalLinksNotice'
import { Progress } from '@/ui/Progress'
import { Skeleton } from '@/ui/Skeleton'
import { useIsOnline } from '@/ui/useIsOnline'
import { useText } from '@/ui/useText'
import { statystykiOferty } from '../candidateSummaries'
import { przelaczOferte } from '../jobOffer'
import { LogoBiuraMenu } from '../LogoBiuraMenu'
import { useOfficeLogo } from '../useOfficeLogo'
import { EdytorOferty } from './EdytorOferty'
import { KodQrOferty } from './KodQrOferty'

interface Props {
  user: SessionUser
  orgId: string
  office: Organization | null
  /** Newest first; null while they load. */
  offers: readonly Stored<OfertaPracy>[] | null
  candidates: readonly Stored<Kandydat>[]
}

/** The office's job offers, and what the link of each has brought. */
export function OfertyILinki({ user, orgId, office, offers, candidates }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const logo = useOfficeLogo(orgId)
  const [edited, setEdited] = useState<Stored<OfertaPracy> | 'new' | null>(null)
  const [printed, setPrinted] = useState<Stored<OfertaPracy> | null>(null)
  if (!offers) return <Skeleton lines={4} />

  return (
    <div className="flex flex-col gap-3">
      <div className="flex flex-wrap items-center gap-3">
        <p className="min-w-0 flex-1 basis-80 text-sm text-muted">
          {t('kazdaOfertaMaSwojLinkI')} {t('wklejLinkDoOgloszeniaNaOlx')} <code>?z=olx</code> {t('albo')}{' '}
          <code>?z=facebook</code>
          {t('aZobaczyszSkadPrzychodzaKandydaci')}
        </p>
        <Button variant="primary" icon={Plus} onClick={() => setEdited('new')}>
          {t('nowaOferta')}
        </Button>
      </div>
      <LocalLinksNotice />
      <LogoBiuraMenu
        orgId={orgId}
        logo={logo}
        tlo={office?.logoMenuTlo}
        nazwaBiura={office?.companyName || office?.name}
      />
      {offers.length === 0 ? (
        <Card>
          <EmptyState
            icon={Megaphone}
            title={t('nieMaszJeszczeZadnejOferty')}
            text={t('opiszStanowiskoAInteligencjaKelvoNapisze')}
            action={<Button onClick={() => setEdited('new')}>{t('utworzPierwszaOferte')}</Button>}
          />
        </Card>
      ) : (
        <ul className="grid gap-3 @2xl/area:grid-cols-2 wide:grid-cols-3">
          {offers.map((offer) => (
            <li key={offer.id} className="flex">
              <OfferCard
                offer={offer}
                candidates={candidates}
                onEdit={() => setEdited(offer)}
                onPrint={() => setPrinted(offer)}
              />
            </li>
          ))}
        </ul>
      )}
      {edited && (
        <EdytorOferty
          user={user}
          orgId={orgId}
          office={office}
          offer={edited === 'new' ? null : edited}
          newest={offers[0]}
          onClose={() => setEdited(null)}
        />
      )}
      {printed && <KodQrOferty offer={printed} logo={logo} onClose={() => setPrinted(null)} />}
    </div>
  )
}

interface OfferProps {
  offer: Stored<OfertaPracy>
  candidates: readonly Stored<Kandydat>[]
  onEdit: () => void
  onPrint: () => void
}

function OfferCard({ offer, candidates, onEdit, onPrint }: OfferProps) {
  const { t } = useText('sek.PanelRekrutacja')
  const { wejscia, zgloszenia, przyjeci, konwersja, zrodla } = statystykiOferty(offer, candidates)
  const link = linkOfertyPracy(offer.id)
  const isOnline = useIsOnline()
  const since = offer.utworzono && t('od', { p0: dataPl(offer.utworzono) })

  async function toggle() {
    try {
      await przelaczOferte(db, offer)
      const message = offer.aktywna ? t('ofertaWylaczonaLinkPokazujeTerazInformac') : t('ofertaWlaczona')
      setAiToast({ type: 'success', message })
    } catch (error) {
      console.warn('[Oferty] przełączenie:', error)
      setAiToast({ type: 'error', message: t('nieUdaloSieZmienicOferty') })
    }
  }

  return (
    <Card
      className="flex w-full flex-col"
      title={offer.tytul || t('ofertaBezTytulu')}
      text={`${offer.miasto || t('miastoNiePodane')} ${since}`}
      badge={<Badge tone={offer.aktywna ? 'success' : 'neutral'}>{t(offer.aktywna ? 'aktywna' : 'wylaczona')}</Badge>}
    >
      <div className={classes('flex flex-1 flex-col gap-3', !offer.aktywna && 'opacity-60')}>
        <dl className="grid grid-cols-3 gap-2">
          {[
            [wejscia, t('wejscia')],
            [zgloszenia, t('zgloszenia')],
            [przyjeci, t('przyjeci')],
          ].map(([figure, caption]) => (
            <div key={caption} className="flex flex-col-reverse">
              <dt className="caption">{caption}</dt>
              <dd className="num text-xl font-semibold">{figure}</dd>
            </div>
          ))}
        </dl>
        {zrodla.map(([name, count]) => (
          <div key={name} className="flex items-center gap-2 text-sm">
            <span className="w-24 flex-none truncate">{name}</span>
            <Progress value={(100 * count) / zgloszenia} label={name} className="flex-1" />
            <span className="num text-muted">{count}</span>
          </div>
        ))}
        {zgloszenia === 0 && <p className="text-sm text-muted">{t('naRazieBezZgloszen')}</p>}
        {konwersja !== null && zgloszenia > 0 && (
          <p className="text-sm text-muted">
            {t('zglaszaSieOsobKtoreWeszly', { a: String(konwersja).replace('.', ',') })}
          </p>
        )}
        {!offer.kontaktRodo?.includes('@') && (
          <Banner tone="warning">{t('dopiszEMailAdministratoraDanychEdytuj')}</Banner>
        )}
      </div>
      <div className="mt-3 flex flex-wrap gap-1.5">
        <CopyButton
          size="sm"
          text={link}
          onCopied={() => {
            if (isLocalAddress(link)) return
            setAiToast({ type: 'success', message: t('linkSkopiowanyWklejGoDoOgloszenia') })
          }}
        >
          {t('link')}
        </CopyButton>
        <Button size="sm" icon={QrCode} onClick={onPrint}>
          {t('kodQr')}
        </Button>
        <LinkButton size="sm" icon={ExternalLink} external href={`${link}?podglad=1`}>
          {t('podglad')}
        </LinkButton>
        <Button size="sm" icon={Pencil} onClick={onEdit}>
          {t('edytuj')}
        </Button>
        <Button
          size="sm"
          variant="ghost"
          icon={Power}
          disabled={!isOnline}
          title={isOnline ? undefined : t('nieUdaloSiePolaczycZSerwerem')}
          onClick={toggle}
        >
          {t(offer.aktywna ? 'wylacz' : 'wlacz')}
        </Button>
      </div>
    </Card>
  )
}
