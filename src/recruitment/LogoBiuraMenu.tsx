import { ImageIcon } from 'lucide-react'
import { useState } from 'react'
import { officeLogosCollection, organizationPath } from '@/core/database/paths'
import { db, updateDocument } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { Checkbox } from '@/ui/Checkbox'
import { FileButton } from '@/ui/FileButton'
import { LogoBiuraWMenu } from '@/ui/LogoBiuraWMenu'
import { normalizujTloLogo, type TloLogo } from '@/ui/logoBackground'
import { RadioGroup } from '@/ui/RadioGroup'
import { useBusy } from '@/ui/useBusy'
import { useDocument } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { przygotujLogoBiura } from './logo/prepareLogo'
import { fileErrorText, noConnection, tekstBleduRekrutacji, wyslijAkcjeRekrutacji } from './recruitmentCalls'

interface Props {
  orgId: string
  /** From `useOfficeLogo`. */
  logo: string
  /** The stored ground of the logo in the menu. */
  tlo?: string
  nazwaBiura?: string
}

const grounds: [TloLogo, labelKey: string][] = [
  ['auto', 'sek.LogoBiuraMenu.auto'],
  ['jasne', 'sek.LogoBiuraMenu.jasne'],
  ['ciemne', 'sek.LogoBiuraMenu.ciemne'],
  ['brak', 'sek.LogoBiuraMenu.brak'],
]

/** The one logo of an office: on its public pages, on its papers and, if it likes, in everybody's menu. */
export function LogoBiuraMenu({ orgId, logo, tlo, nazwaBiura = '' }: Props) {
  const { t } = useText('sek.PanelRekrutacja')
  const [busy, run] = useBusy()

  /** `done` is shown once the server has agreed. Removing is done with any 200. */
  async function send(body: { akcja: string } & Record<string, unknown>, done: string, otherwise: string) {
    try {
      const result = await wyslijAkcjeRekrutacji(body)
      const isDone = result.status === 200 && (result.j.ok || body.usun)
      if (isDone) setAiToast({ type: 'success', message: done })
      else setAiToast({ type: 'error', message: tekstBleduRekrutacji(result, otherwise) })
    } catch (error) {
      console.warn('[Logo biura]', error)
      setAiToast({ type: 'error', message: noConnection() })
    }
  }

  async function upload([file]: File[]) {
    const prepared = await przygotujLogoBiura(file).catch((error: unknown) => {
      console.warn('[Logo biura]', error)
      const message = fileErrorText(error, t('nieUdaloSiePrzygotowacObrazkaUzyj'))
      setAiToast({ type: 'error', message })
    })
    if (!prepared) return
    await send({ akcja: 'logo', dane: prepared }, t('logoZapisaneWidacJeNaStronach'), t('nieUdaloSieZapisacLogo'))
  }

  async function remove() {
    if (!confirm(t('usunacLogoBiuraZeStronOfert'))) return
    await send({ akcja: 'logo', usun: true }, t('logoUsuniete'), t('nieUdaloSieUsunacLogo'))
  }

  return (
    <Card>
      <div className="flex flex-wrap items-center gap-4">
        <div className="grid h-16 w-32 flex-none place-items-center overflow-hidden rounded-lg bg-fill-strong p-2">
          {logo ? (
            <img src={logo} alt={t('logoBiura')} className="h-12 max-w-full rounded-xs bg-white object-contain p-0.5" />
          ) : (
            <ImageIcon size={24} className="text-muted" />
          )}
        </div>
        <div className="min-w-0 flex-1 basis-64">
          <h2 className="font-semibold">{t('logoBiura')}</h2>
          <p className="text-sm text-muted">{t('jednoLogoDlaCalegoBiuraWidzi')}</p>
        </div>
        <div className="flex flex-wrap gap-2">
          <FileButton
            sends
            accept="image/png,image/jpeg,image/webp"
            busy={busy}
            onFiles={(files) => run(() => upload(files))}
          >
            {t(logo ? 'zmienLogo' : 'wgrajLogo')}
          </FileButton>
          {logo && (
            <Button variant="danger-quiet" disabled={busy} onClick={() => run(remove)}>
              {t('usun')}
            </Button>
          )}
        </div>
      </div>
      {logo && (
        <LogoInMenu {...{ orgId, logo, tlo, nazwaBiura, busy }} onSwitch={(...asked) => run(() => send(...asked))} />
      )}
    </Card>
  )
}

interface MenuProps extends Required<Pick<Props, 'orgId' | 'logo' | 'nazwaBiura'>> {
  tlo?: string
  busy: boolean
  onSwitch: (body: { akcja: string; wlaczone: boolean }, done: string, otherwise: string) => unknown
}

function LogoInMenu({ orgId, logo, tlo, nazwaBiura, busy, onSwitch }: MenuProps) {
  const { t } = useText('sek.PanelRekrutacja')
  const { t: logoText } = useText('sek.LogoBiuraMenu')
  const { t: label } = useText()
  const { record } = useDocument<{ wMenu?: boolean }>([officeLogosCollection, orgId])
  const [chosen, setChosen] = useState<TloLogo | null>(null)
  const isShown = record?.wMenu === true
  const ground = normalizujTloLogo(chosen ?? tlo)

  async function choose(next: TloLogo) {
    if (next === ground) return
    setChosen(next)
    try {
      await updateDocument(db, organizationPath(orgId), { logoMenuTlo: next })
    } catch (error) {
      console.warn('[Logo biura]', error)
      setChosen(null)
      setAiToast({ type: 'error', message: logoText('nieUdaloSieZapisacTla') })
    }
  }

  return (
    <div className="mt-4 grid gap-4 border-t pt-4 wide:grid-cols-[1fr_auto]">
      <div className="flex flex-col gap-3">
        <Checkbox
          checked={isShown}
          disabled={busy}
          label={t('pokazLogoBiuraWMenuAplikacji')}
          hint={t('uWszystkichWBiurzePodNim')}
          onChange={() =>
            onSwitch(
              { akcja: 'logoWMenu', wlaczone: !isShown },
              t(isShown ? 'logoBiuraZnikneloZMenuWraca' : 'logoBiuraJestTerazWMenu'),
              t('nieUdaloSieZmienicUstawienia'),
            )
          }
        />
        <div>
          <RadioGroup
            label={logoText('tloLogoWMenu')}
            options={grounds.map(([value, key]) => ({ value, label: label(key) }))}
            value={ground}
            onChange={(next) => void choose(next)}
          />
          <p className="mt-1.5 caption">{logoText('kwadratoweLogoPokazujemyJakoKwadratZ')}</p>
        </div>
        {!isShown && <Banner tone="neutral">{t('logoWMenuJestWylaczoneZaznacz')}</Banner>}
      </div>
      <div>
        <p className="mb-1.5 caption">{t('takToWygladaWMenu')}</p>
        <div className="flex gap-2">
          <div className="w-56 rounded-lg border bg-canvas p-3">
            <LogoBiuraWMenu logo={logo} nazwa={nazwaBiura} tryb={ground} />
          </div>
          <div title={t('menuZwiniete')} className="grid w-20 place-items-center rounded-lg border bg-canvas p-3">
            <LogoBiuraWMenu logo={logo} nazwa={nazwaBiura} tryb={ground} zwiniete />
          </div>
        </div>
      </div>
    </div>
  )
}
