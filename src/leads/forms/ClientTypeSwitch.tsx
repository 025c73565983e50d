import { Building2, User } from 'lucide-react'
import type { ClientType } from '@/core/records/lead'
import type { Option } from '@/ui/option'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'

interface Props {
  value: ClientType
  onChange: (clientType: ClientType) => void
}

export function ClientTypeSwitch({ value, onChange }: Props) {
  const { t } = useText('addLead')
  const options: Option<ClientType>[] = [
    { value: 'Osoba', label: t('profilePerson'), icon: User },
    { value: 'Instytucja', label: t('profileCompany'), icon: Building2 },
  ]
  return <Segments label={t('profileType')} options={options} value={value} onChange={onChange} />
}
