import { useState } from 'react'
import { limityPol } from '@/core/referrers/referrers'
import { errorMessage } from '@/core/texts/userError'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { PoleTekstowe } from '@/ui/dictation/PoleTekstowe'
import { wywolajPolecajacyMenadzer } from './callServer'
import type { WierszWyplaty } from './figures/payouts'
import { useEtykietyPolecajacych } from './useEtykietyPolecajacych'

interface Props {
  wiersz: WierszWyplaty
  rodzaj: 'zatwierdz' | 'popraw' | 'odrzuc'
  zamknij: () => void
  poZapisie: () => void
}

const actions = {
  zatwierdz: { akcja: 'zatwierdzNaliczenie', title: 'zatwierdzNaliczenie', submit: 'zatwierdz' },
  popraw: { akcja: 'poprawNaliczenie', title: 'poprawKwote', submit: 'zapisz' },
  odrzuc: { akcja: 'odrzucNaliczenie', title: 'odrzucNaliczenie', submit: 'odrzuc' },
}

/** Approves a reward with the amount to pay, corrects that amount, or rejects the reward with a reason. */
export function OknoDecyzjiNaliczenia({ wiersz, rodzaj, zamknij, poZapisie }: Props) {
  const { T } = useEtykietyPolecajacych()
  const { polecenieId, polisaId } = wiersz
  const { akcja, title, submit } = actions[rodzaj]
  const [kwota, setKwota] = useState(wiersz.kwota === null ? '' : String(wiersz.kwota).replace('.', ','))
  const [powod, setPowod] = useState('')
  const [failure, setFailure] = useState('')
  const isRejection = rodzaj === 'odrzuc'

  async function decide() {
    setFailure('')
    try {
      await wywolajPolecajacyMenadzer({ akcja, polecenieId, polisaId, ...(isRejection ? { powod } : { kwota }) })
      poZapisie()
    } catch (error) {
      setFailure(errorMessage(error))
    }
  }

  return (
    <Dialog
      size="sm"
      title={T(title)}
      subtitle={`${wiersz.polecajacy} · ${wiersz.klient}`}
      onClose={zamknij}
      onSubmit={decide}
      submitLabel={T(submit)}
      submitDanger={isRejection}
      needsConnection
    >
      {wiersz.podstawa && <p className="text-sm text-muted">{wiersz.podstawa}</p>}
      {!isRejection ? (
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
