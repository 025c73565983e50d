import { ClipboardCheck, Lock } from 'lucide-react'
import type { ApkUst } from '@/core/leads/needsState'
import { czyMenadzerBiura } from '@/core/people/roles'
import type { UstawieniaApk } from '@/core/records/organization'
import type { SessionUser } from '@/core/records/user'
import { dataPL } from '@/core/time/formatDates'
import { askConfirm } from '@/ui/askConfirm'
import { Card } from '@/ui/Card'
import { Switch } from '@/ui/Switch'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { saveNeedsWatch } from './saveNeedsWatch'

interface Props {
  user: SessionUser
  ust: ApkUst
  /** Until the stored settings have come, the switches would show them as off. */
  isLoaded: boolean
}

/** Whether sales are watched for a needs analysis: for the whole office, or for an account without one. */
export function UstawieniaApkPanel({ user, ust, isLoaded }: Props) {
  const { t } = useText('sek.Apk')
  const [busy, run] = useBusy()
  const isOffice = ust.zrodlo === 'biuro'
  const mayChange = !isOffice || czyMenadzerBiura(user.role, user.orgId)
  const isFixed = !mayChange || !isLoaded || busy
  const save = (choice: Pick<UstawieniaApk, 'pilnuj' | 'uznajDrukTU'>) =>
    void run(() => saveNeedsWatch(user, ust, choice))

  /** Switched on again, it counts from that day only. */
  async function watch(pilnuj: boolean) {
    const data = dataPL(ust.odKiedy)
    if (pilnuj || !data || (await askConfirm({ type: 'danger', message: t('wylaczycPilnowanie', { data }) })))
      save({ pilnuj })
  }

  const watchHint = [
    t('plakietkaBrakApkNaLiscieKlientow'),
    isOffice ? t('iRaportDlaMenadzeraWRaportach') : t('iRaportWRaportach'),
    t('liczaSieSprzedazeOdDniaWlaczenia'),
  ].join('')

  return (
    <Card
      id="ustawienia-apk"
      icon={ClipboardCheck}
      title={t('analizaPotrzebKlientaApk')}
      text={`${isOffice ? t('ustawienieObowiazujeCalyZespolZmieniaJe') : t('ustawienieDlaTwojegoKonta')} ${t('przyciskPrzygotujAnalizePotrzebWKarcie')}`}
    >
      <div className="flex flex-col gap-4">
        <Switch
          label={t('pilnujApkPrzySprzedazy')}
          hint={
            <>
              {watchHint}
              {ust.pilnuj && ust.odKiedy && (
                <span className="block font-medium text-success-text">
                  {t('wlaczoneLiczymyOdDnia', { data: dataPL(ust.odKiedy) })}
                </span>
              )}
            </>
          }
          checked={ust.pilnuj}
          disabled={isFixed}
          onChange={(pilnuj) => void watch(pilnuj)}
        />
        <Switch
          label={t('uznawajApkZrobionaUTowarzystwa')}
          hint={t('agentMozeZaznaczycWKarcieKlienta')}
          checked={ust.uznajDrukTU}
          disabled={isFixed || !ust.pilnuj}
          onChange={(uznajDrukTU) => save({ uznajDrukTU })}
        />
        {!mayChange && (
          <p className="flex items-center gap-2 text-sm text-muted">
            <Lock size={14} className="flex-none" />
            {t('teUstawieniaZmieniaMenadzerTwojegoBiura')}
          </p>
        )}
      </div>
    </Card>
  )
}
