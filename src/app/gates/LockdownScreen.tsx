import { LogOut, ShieldAlert } from 'lucide-react'
import { signOut } from '@/platform/accounts'
import { Button } from '@/ui/Button'
import { GateCard } from '@/ui/GateCard'
import { IconTile } from '@/ui/IconTile'
import { useText } from '@/ui/useText'

export function LockdownScreen() {
  const { t } = useText('sek.App')
  return (
    <GateCard
      mark={<IconTile icon={ShieldAlert} tone="danger" large round />}
      title={t('systemTymczasowoWstrzymany')}
      text={t('dostepDoKelvoJestTymczasowoZablokowany')}
    >
      <Button block size="touch" icon={LogOut} onClick={signOut}>
        {t('wylogujSie')}
      </Button>
    </GateCard>
  )
}
