import { LogOut, ShieldAlert } from 'lucide-react'
import { Cover } from '@/auth/lock/Cover'
import { Button } from '@/ui/Button'
import { IconTile } from '@/ui/IconTile'
import { useText } from '@/ui/useText'

/** Lies over whatever was open, which stays as it is: nobody loses what he was typing. */
export function LockdownScreen({ onLogout }: { onLogout: () => unknown }) {
  const { t } = useText('sek.App')
  const title = t('systemTymczasowoWstrzymany')
  return (
    <Cover label={title} onKey={(event) => event.stopPropagation()} className="bg-canvas backdrop:bg-canvas">
      <IconTile icon={ShieldAlert} tone="danger" large round />
      <h1 className="page-title">{title}</h1>
      <p className="max-w-98 text-muted">{t('dostepDoKelvoJestTymczasowoZablokowany')}</p>
      <Button size="touch" icon={LogOut} onClick={() => onLogout()}>
        {t('wylogujSie')}
      </Button>
    </Cover>
  )
}
