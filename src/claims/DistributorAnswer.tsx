import type { ProfilIdd } from '@/core/records/user'
import { ChipGroup } from '@/ui/ChipGroup'
import { useText } from '@/ui/useText'
import { distributorStatuses } from './distributorProfile'
import { EdytorListyTowarzystw } from './EdytorListyTowarzystw'

type Answer = Pick<ProfilIdd, 'status' | 'towarzystwaLista'>

interface Props {
  answer: Answer
  onChange: (answer: Answer) => void
}

/** In what capacity the agent sells insurance, and for whom. */
export function DistributorAnswer({ answer, onChange }: Props) {
  const { t } = useText()
  const { status, towarzystwaLista = [] } = answer
  return (
    <>
      <ChipGroup
        label={t('szkody.profil.pytanie')}
        options={distributorStatuses.map((known) => ({ value: known.status, label: t(known.labelKey) }))}
        value={status}
        onChange={(chosen) => onChange({ ...answer, status: chosen })}
      />
      {status && status !== 'broker' && (
        <EdytorListyTowarzystw
          lista={towarzystwaLista}
          onZmiana={(names) => onChange({ ...answer, towarzystwaLista: names })}
        />
      )}
    </>
  )
}
