import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { useText } from '@/ui/useText'

const mostDigits = 4

interface Props {
  value: string
  onChange: (days: string) => void
  disabled?: boolean
}

export function HospitalDays({ onChange, ...field }: Props) {
  const { t } = useText('szkody.kreator')
  return (
    <PoleTekstowe
      {...field}
      etykieta={t('dniSzpitala')}
      tryb="liczba"
      onChange={(text) => onChange(text.replace(/\D/g, '').slice(0, mostDigits))}
    />
  )
}
