import { Check, X } from 'lucide-react'
import { Chip } from '@/ui/Chip'
import { useQuotes, useText } from '@/ui/useText'

interface Props {
  answer: boolean | undefined
  onChange: (answer: boolean | undefined) => void
}

/** The moment of the sale is the best one to ask whether the client may be written to. */
export function ConsentQuestion({ answer, onChange }: Props) {
  const { t } = useText()
  const quoted = useQuotes()
  const choice = (given: boolean) => ({
    pressed: answer === given,
    onClick: () => onChange(answer === given ? undefined : given),
  })

  return (
    <section className="flex flex-col gap-2 rounded-lg bg-fill p-3">
      <h3 className="text-sm font-semibold">{t('sek.SalesSuccessModal.zapytajKlienta')}</h3>
      <p className="text-sm">{quoted(t('sek.opinieGoogle.zgodaPytanie'))}</p>
      <div className="flex flex-wrap items-center gap-2">
        <Chip tone="success" icon={Check} {...choice(true)}>
          {t('sek.SalesSuccessModal.zgodzilSie')}
        </Chip>
        <Chip tone="danger" icon={X} {...choice(false)}>
          {t('sek.SalesSuccessModal.nieZgodzilSie')}
        </Chip>
        <p className="caption min-w-48 flex-1">{t('sek.SalesSuccessModal.poZgodzieKelvoZaKilkaDni')}</p>
      </div>
    </section>
  )
}
