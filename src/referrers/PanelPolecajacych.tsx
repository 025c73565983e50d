import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import { Loading } from '@/ui/Loading'
import { FormularzPolecajacego, type Opiekun } from './forms/FormularzPolecajacego'
import { PrzegladPolecajacych, type PrzegladProps } from './PrzegladPolecajacych'
import { SzczegolyPolecajacego } from './SzczegolyPolecajacego'
import { useEtykietyPolecajacych } from './useEtykietyPolecajacych'

interface Props extends Omit<PrzegladProps, 'onDodaj' | 'onOtworzPolecajacego' | 'odswiezPoZmianie'> {
  /** Neither new referrals nor new referrers. */
  zablokowaneDodawanie?: boolean
  opiekunowie?: readonly Opiekun[]
  onOtworzKarte?: (leadId: string) => void
  requestConfirm: RequestConfirm
}

/** The body of all three views: the overview, one referrer's panel, and the form for a new one. */
export function PanelPolecajacych({ opiekunowie, onOtworzKarte, requestConfirm, ...przeglad }: Props) {
  const { tryb, dane, nazwaAgenta, zablokowaneDodawanie } = przeglad
  const { T } = useEtykietyPolecajacych()
  const [selectedId, setSelectedId] = useState<string | null>(null)
  const [isAdding, setIsAdding] = useState(false)
  const selected = dane.polecajacy.find(({ id }) => id === selectedId)
  const isDirector = tryb === 'dyrektor'

  // Before the referrals are there, every figure would be nought.
  if (dane.laduje && (dane.polecajacy.length === 0 || dane.polecenia.length === 0))
    return <Loading text={T('wczytuje')} />
  return (
    <>
      <PrzegladPolecajacych
        {...przeglad}
        zablokowanyNowyPolecajacy={przeglad.zablokowanyNowyPolecajacy ?? zablokowaneDodawanie}
        onDodaj={isDirector ? undefined : () => setIsAdding(true)}
        onOtworzPolecajacego={({ id }) => setSelectedId(id)}
        odswiezPoZmianie={dane.odswiez}
      />
      {selected && (
        <SzczegolyPolecajacego
          key={selected.id}
          polecajacy={selected}
          polecenia={dane.polecenia}
          tylkoOdczyt={isDirector}
          biuroAgenta={przeglad.biuroAgenta}
          zablokowaneDodawanie={zablokowaneDodawanie}
          nazwaAgenta={tryb === 'agent' ? undefined : nazwaAgenta}
          nazwaOsoby={nazwaAgenta}
          tylkoWlasneKarty={tryb === 'agent'}
          onOtworzKarte={onOtworzKarte}
          requestConfirm={requestConfirm}
          zamknij={() => setSelectedId(null)}
          odswiezPoZmianie={dane.odswiez}
        />
      )}
      {isAdding && !isDirector && (
        <FormularzPolecajacego
          opiekunowie={opiekunowie}
          zamknij={() => setIsAdding(false)}
          poZapisie={({ id }) => {
            setIsAdding(false)
            if (id) setSelectedId(id)
          }}
        />
      )}
    </>
  )
}
