import { LifeBuoy } from 'lucide-react'
import { useState } from 'react'
import { useClaimsAssistance } from '@/terms/useClaimsAssistance'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { PomocnikZgloszenia, type ReportedClaim } from './PomocnikZgloszenia'

/** Opens the help with reporting a claim of an insured person. */
export function PrzyciskPomocnikaZgloszenia({ onDodaj, ...claim }: ReportedClaim) {
  const { t } = useText('szkody.pomocnik')
  const [isOpen, setIsOpen] = useState(false)
  const isAdmitted = useClaimsAssistance(claim)
  if (!isAdmitted || !claim.lead.id || !claim.polisa) return null

  return (
    <>
      <Button data-testid="pomocnik-zgloszenia" size="sm" icon={LifeBuoy} onClick={() => setIsOpen(true)}>
        {t('przycisk')}
      </Button>
      {isOpen && (
        <PomocnikZgloszenia
          {...claim}
          onClose={() => setIsOpen(false)}
          onDodaj={(entry) => {
            onDodaj(entry)
            setIsOpen(false)
          }}
        />
      )}
    </>
  )
}
