import type { Stored } from '@/core/database/documents'
import type { Kandydat, SzablonyRekrutacji } from '@/core/records/recruitment'
import { recruitmentError } from '@/core/recruitment/errors'
import { type Etap, findStage, nazwaEtapu } from '@/core/recruitment/stages'
import type { SessionUser } from '@/core/records/user'
import { section } from '@/core/texts/text'
import { failureText } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { zmienEtapKandydata } from '../changeStage'
import { askRecruitment } from '../recruitmentCalls'
import { loadTemplates } from '../useTemplates'

/** As they are stored; the candidate never sees them. */
export const powodyOdrzucenia = [
  'Za małe doświadczenie',
  'Brak dostępności',
  'Wybraliśmy inną osobę',
  'Kandydat nie odpowiada',
  'Inny powód',
] as const

const t = section('sek.PanelRekrutacja')
const done = (message: string) => setAiToast({ type: 'success', message })
const nameOf = ({ imie, nazwisko }: Kandydat) => ({ a: imie, b: nazwisko })

type Failure = string | null

/** Gives the sentence of a failure, as everything here does. */
export async function zmienEtapZKarty(user: SessionUser, candidate: Stored<Kandydat>, stage: Etap): Promise<Failure> {
  try {
    await zmienEtapKandydata(db, user, candidate, stage.id)
  } catch (error) {
    console.warn('[Kandydat] etap:', error)
    return failureText(error, t('nieUdaloSieZmienicEtapu'))
  }
  done(`${candidate.imie} ${candidate.nazwisko}: ${nazwaEtapu(stage)}`)
  return null
}

export async function wyslijSzablonKandydatowi(kandydatId: string, rodzaj: string, termin = ''): Promise<Failure> {
  const failed = t('nieUdaloSieWyslacEMaila')
  return (await askRecruitment({ akcja: 'szablon', kandydatId, rodzaj, termin }, failed)).fault
}

/** The welcome goes out only to somebody who really was hired. */
export async function przyjmijKandydata(
  user: SessionUser,
  candidate: Stored<Kandydat>,
  templates: SzablonyRekrutacji | null,
): Promise<Failure> {
  const fault = await zmienEtapZKarty(user, candidate, findStage('przyjety')!)
  if (fault || !candidate.email) return fault
  const { witamy } = templates ?? (await loadTemplates()) ?? {}
  if (!witamy?.auto) return null
  const mailFault = await wyslijSzablonKandydatowi(candidate.id, 'witamy')
  if (mailFault) setAiToast({ type: 'warning', message: t('przyjetyAleEMailPowitalny', { a: mailFault }) })
  else done(t('przyjetyEMailPowitalnyWyslany', nameOf(candidate)))
  return null
}

export async function odrzucKandydata(
  candidate: Stored<Kandydat>,
  decision: { powod: string; email: boolean; lawka: boolean },
): Promise<Failure> {
  const { fault, answer } = await askRecruitment<{ email: string }>(
    { akcja: 'odmowa', kandydatId: candidate.id, ...decision },
    t('nieUdaloSieOdrzucicKandydata'),
  )
  if (fault !== null) return fault
  if (answer.email === 'blad') {
    const message =
      answer.kod === 'przerwano'
        ? `${t('odrzucony', nameOf(candidate))} ${recruitmentError(answer.kod)}`
        : t('odrzuconyAleEMailNieWyszedl', { a: answer.kod })
    setAiToast({ type: 'warning', message })
  } else {
    const isMailed = answer.email === 'wyslany'
    done(t(isMailed ? 'odrzuconyEMailWyslany' : 'odrzucony', nameOf(candidate)))
  }
  return null
}
