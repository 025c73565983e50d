import { useState } from 'react'
import { domyslneWynagrodzenie, pelneImie, walidujWynagrodzenie } from '@/core/referrers/referrers'
import { pelneZdanieWynagrodzenia } from '@/core/referrers/referrerTerms'
import type { WynagrodzeniePolecajacego } from '@/core/records/referrer'
import { Banner } from '@/ui/Banner'
import { Dialog } from '@/ui/Dialog'
import { wywolajPolecajacyMenadzer } from '../callServer'
import type { Polecajacy } from '../figures/referralStatistics'
import { useEtykietyPolecajacych } from '../useEtykietyPolecajacych'
import { type BledyPol, errorTexts, refusalOf } from './formErrors'
import { PolaWynagrodzenia } from './PolaWynagrodzenia'

interface Props {
  polecajacy: Polecajacy
  zamknij: () => void
  poZapisie: () => void
}

export function ZmianaWynagrodzenia({ polecajacy, zamknij, poZapisie }: Props) {
  const { T } = useEtykietyPolecajacych()
  const [terms, setTerms] = useState<WynagrodzeniePolecajacego>({
    ...domyslneWynagrodzenie,
    ...polecajacy.wynagrodzenie,
    wartosc: String(polecajacy.wynagrodzenie?.wartosc ?? '').replace('.', ','),
  })
  const [errors, setErrors] = useState<BledyPol>({})
  const [failure, setFailure] = useState('')

  async function save() {
    setFailure('')
    const flags = walidujWynagrodzenie(terms)
    setErrors(errorTexts(flags, T))
    if (Object.keys(flags).length > 0) return
    try {
      await wywolajPolecajacyMenadzer({
        akcja: 'zmienWynagrodzenie',
        polecajacyId: polecajacy.id,
        wynagrodzenie: terms,
      })
      poZapisie()
    } catch (error) {
      setFailure(refusalOf(error).message)
    }
  }

  return (
    <Dialog
      title={T('zmienWynagrodzenie')}
      subtitle={pelneImie(polecajacy)}
      onClose={zamknij}
      onSubmit={save}
      submitLabel={T('zapisz')}
      needsConnection
    >
      <Banner tone="warning">{T('zmianaOstrzezenie')}</Banner>
      <p>{T('obecneWynagrodzenie', { zdanie: pelneZdanieWynagrodzenia(polecajacy.wynagrodzenie) })}</p>
      <PolaWynagrodzenia w={terms} setW={setTerms} bledy={errors} />
      {failure && <Banner tone="danger">{failure}</Banner>}
    </Dialog>
  )
}
