import { ExternalLink } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import type { OfertaPracy } from '@/core/records/recruitment'
import { linkOfertyPracy } from '@/core/recruitment/jobLink'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { LinkButton } from '@/ui/LinkButton'
import { useText } from '@/ui/useText'

interface Props {
  offers: readonly Stored<OfertaPracy>[]
  onGoToOffers: () => void
}

/** The candidate's way, told to the office. */
export function FormPreview({ offers, onGoToOffers }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const newest = offers.find(({ aktywna }) => aktywna)
  const steps = [
    t('t1KandydatKlikaLinkZOgloszenia'),
    [t('t2WgrywaCvAlboRobiMu'), t('kelvoPrzepisujeDane'), t('kandydatTylkoJeSprawdza')].join(' ').replace(' ,', ','),
    t('t3OdpowiadaNaDwaKrotkiePytania'),
    t('t4OdRazuDostajeEMail'),
    t('t5KartaKandydataPojawiaSieW'),
  ]

  return (
    <Card title={t('takToWygladaDlaKandydata')}>
      <div className="flex max-w-160 flex-col gap-3">
        <div className="flex flex-col gap-1.5">
          {steps.map((step) => (
            <p key={step}>{step}</p>
          ))}
        </div>
        <Banner>{t('systemNieOceniaKandydatowINie')}</Banner>
        {newest ? (
          <div className="flex flex-col items-start gap-1.5">
            <LinkButton variant="primary" icon={ExternalLink} external href={`${linkOfertyPracy(newest.id)}?podglad=1`}>
              {t('otworzFormularzTakJakWidziGo')}
            </LinkButton>
            <p className="caption">{t('podgladNiePodbijaLicznikaWejscZgloszenie')}</p>
          </div>
        ) : (
          <div className="flex flex-wrap items-center gap-3">
            <p>{t('nieMaszAktywnejOferty')}</p>
            <Button onClick={onGoToOffers}>{t('utworzOferte')}</Button>
          </div>
        )}
      </div>
    </Card>
  )
}
