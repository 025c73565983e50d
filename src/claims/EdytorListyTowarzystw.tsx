import { useState } from 'react'
import { towarzystwaUbezpieczen } from '@/core/policies/insurers'
import { Button } from '@/ui/Button'
import { ChipGroup } from '@/ui/ChipGroup'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { Field } from '@/ui/Field'
import { toggled } from '@/ui/option'
import { useText } from '@/ui/useText'

interface Props {
  lista: readonly string[]
  onZmiana: (names: string[]) => void
}

/** The insurers for whom an agent works. */
export function EdytorListyTowarzystw({ lista, onZmiana }: Props) {
  const { t } = useText('szkody')
  const [other, setOther] = useState('')
  // His own stand first, but a name stays in its place while it is pressed.
  const [firstNames] = useState(() => [...lista, ...towarzystwaUbezpieczen])
  const names = [...new Set([...firstNames, ...lista])]

  function addOther() {
    if (!other.trim()) return
    onZmiana(toggled(lista, other.trim()))
    setOther('')
  }
  return (
    <div className="flex flex-col gap-3">
      <Field label={t('profil.towarzystwa')}>
        <ChipGroup
          options={names.map((name) => ({ value: name, label: name }))}
          value={lista}
          onChange={(name) => onZmiana(toggled(lista, name))}
        />
      </Field>
      <div className="flex items-start gap-2">
        <PoleTekstowe
          className="w-64"
          tryb="krotkie"
          max={80}
          podpowiedz={t('profil.inne')}
          value={other}
          onChange={setOther}
          onEnter={addOther}
        />
        <Button saves size="lg" disabled={!other.trim()} onClick={addOther}>
          {t('dodaj')}
        </Button>
      </div>
    </div>
  )
}
