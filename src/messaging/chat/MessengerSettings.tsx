import { Card } from '@/ui/Card'
import { Segments } from '@/ui/Segments'
import { SettingRow } from '@/ui/SettingRow'
import { Switch } from '@/ui/Switch'
import { useText } from '@/ui/useText'
import type { DeviceChat, MessengerSettings as Settings } from './useDeviceChat'

interface Props {
  device: DeviceChat
}

/** All of it holds on this device only. */
export function MessengerSettings({ device: { settings, changeSettings } }: Props) {
  const { t } = useText('sek.Messenger')
  const toggle = (name: 'enterToSend' | 'showDesktopPreview' | 'compactMode' | 'isMuted') => (
    <Switch checked={settings[name]} onChange={(isOn) => changeSettings({ [name]: isOn })} />
  )

  return (
    <>
      <Card title={t('wiadomosci')}>
        <SettingRow
          title={t('enterWysylaWiadomosc')}
          text={t('shiftEnterDodajeNowaLinie')}
          control={toggle('enterToSend')}
        />
        <SettingRow
          title={t('podgladPowiadomien')}
          text={t('pokazujTrescWiadomosciWPowiadomieniach')}
          control={toggle('showDesktopPreview')}
        />
        <SettingRow
          title={t('wyciszPowiadomieniaDesktop')}
          text={t('wylaczaDzwiekIAlertyLokalne')}
          control={toggle('isMuted')}
        />
      </Card>
      <Card title={t('wyglad')}>
        <Segments
          block
          label={t('wyglad')}
          options={[
            { value: 'default', label: t('jasne') },
            { value: 'soft', label: t('soft') },
            { value: 'dark', label: t('dark') },
          ]}
          value={settings.wallpaper}
          onChange={(wallpaper) => changeSettings({ wallpaper: wallpaper as Settings['wallpaper'] })}
        />
        <SettingRow
          title={t('trybKompaktowy')}
          text={t('mniejszeOdstepyIBardziejZbityUklad')}
          control={toggle('compactMode')}
        />
      </Card>
      <Card title={t('rozmowy')}>
        <SettingRow
          title={t('przypinanieRozmow')}
          text={`${t('najwazniejszeRozmowyZawszeNaGorze')}. ${t('przypinanieDzialaZPoziomuNaglowkaRozmowy')}`}
        />
      </Card>
      <Card title={t('info')}>
        <SettingRow title={t('wersjaKomunikatora')} text={t('wersjaNazwa')} control="vNext" />
      </Card>
    </>
  )
}
