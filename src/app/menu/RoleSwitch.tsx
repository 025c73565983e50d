import { ShieldCheck, UserRound } from 'lucide-react'
import { IconButton } from '@/ui/IconButton'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'

interface Props {
  role: string
  adminMode: boolean
  setAdminMode: (on: boolean) => void
  folded: boolean
}

/** A manager works either on the own clients or on the whole office's. */
export function RoleSwitch({ role, adminMode, setAdminMode, folded }: Props) {
  const { t } = useText('nav')
  const agent = t('roleAgent')
  const manager = role === 'Administrator Systemu' ? t('roleAdmin') : t('roleManager')

  if (folded) {
    return (
      <div role="group" aria-label={t('accessManagement')} className="flex justify-center border-b py-2">
        <IconButton label={agent} icon={UserRound} pressed={!adminMode} onClick={() => setAdminMode(false)} />
        <IconButton label={manager} icon={ShieldCheck} pressed={adminMode} onClick={() => setAdminMode(true)} />
      </div>
    )
  }

  return (
    <div className="border-b px-3 pt-2 pb-2.5">
      <p aria-hidden className="caption mb-1.5 px-1">
        {t('accessManagement')}
      </p>
      <Segments
        block
        label={t('accessManagement')}
        options={[
          { value: 'agent', label: agent },
          { value: 'manager', label: manager },
        ]}
        value={adminMode ? 'manager' : 'agent'}
        onChange={(mode) => setAdminMode(mode === 'manager')}
      />
    </div>
  )
}
