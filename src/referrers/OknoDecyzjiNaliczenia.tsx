import { useState } from 'react'
import { limityPol } from '@/core/referrers/referrers'
import { errorMessage } from '@/core/userError'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { wywolajPolecajacyMenadzer } from './callServer'
import type { WierszWyplaty } from './figures/payouts'
import { useEtykietyPolecajacych } from './useEtykietyPolecajacych'

interface Props {
  wiersz: WierszWyplaty
  rodzaj: 'zatwierdz' | 'odrzuc'
  zamknij: () => void
  poZapisie: () => void
}

/** Approves a reward with the amount to pay, or rejects it with a reason. */
export function OknoDecyzjiNaliczenia({ wiersz, rodzaj, zamknij, poZapisie }: Props) {
  const { T } = useEtykietyPolecajacych()
  const { polecenieId } = wiersz
  const [kwota, setKwota] = useState(wiersz.kwota === null ? '' : String(wiersz.kwota).replace('.', ','))
  const [powod, setPowod] = useState('')
  const [failure, setFailure] = useState('')
  const isApproval = rodzaj === 'zatwierdz'

  async function decide() {
    setFailure('')
    try {
      await wywolajPolecajacyMenadzer(
        isApproval
          ? { akcja: 'zatwierdzNaliczenie', polecenieId, kwota }
          : { akcja: 'odrzucNaliczenie', polecenieId, powod },
      )
      poZapisie()
    } catch (error) {
      setFailure(errorMessage(error))
    }
  }

  return (
    <Dialog
      size="sm"
      title={T(isApproval ? 'zatwierdzNaliczenie' : 'odrzucNaliczenie')}
      subtitle={`${wiersz.polecajacy} · ${wiersz.klient}`}
      onClose={zamknij}
      onSubmit={decide}
      submitLabel={T(rodzaj)}
      submitDanger={!isApproval}
      needsConnection
    >
      {wiersz.podstawa && <p className="text-sm text-muted">{wiersz.podstawa}</p>}
      {isApproval ? (
        <PoleTekstowe
          etykieta={T('kwotaDoWyplaty')}
          tryb="liczba"
          hint={T('kwotaPodp')}
          error={failure}
          value={kwota}
          onChange={setKwota}
        />
      ) : (
        <>
          <PoleTekstowe
            etykieta={T('powod')}
            wiersze={3}
            maxLength={limityPol.powod}
            value={powod}
            onChange={setPowod}
          />
          {failure && <Banner tone="danger">{failure}</Banner>}
        </>
      )}
    </Dialog>
  )
}
