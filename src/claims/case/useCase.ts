import { useEffect, useEffectEvent, useRef, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import type { DokumentSprawy, ZdarzenieSprawy } from '@/core/records/claim'
import { failureText } from '@/core/texts/userError'
import { setAiToast } from '@/ui/aiToast'
import { useFailure } from '@/ui/useFailure'
import { useText } from '@/ui/useText'
import {
  ClaimError,
  type CzescMedyczna,
  type Sprawa,
  wczytajCzescMedyczna,
  wczytajDokumentySprawy,
  wczytajSprawe,
  wczytajZdarzeniaSprawy,
} from '../caseServices'
import type { ClaimsContext } from '../claimsContext'

export interface OpenedCase {
  ctx: ClaimsContext
  id: string
  /** As the list has it, shown until the case itself has come. */
  wstepna?: Sprawa
  /** The user owns the client. Nobody else changes anything, or learns of the client's health. */
  wlasciciel: boolean
  onZmiana: (claim: Sprawa) => void
}

interface ReadCase {
  sprawa: Sprawa
  zdarzenia: Stored<ZdarzenieSprawy>[]
  dokumenty: Stored<DokumentSprawy>[]
  /** Null when it could not be read, or may not be. */
  medyczna: CzescMedyczna | null
}

/** Runs one change of the case and shows what came of it. True when it is stored. */
export type WykonajAkcjeSprawy = (
  key: string,
  action: () => Promise<Sprawa | void>,
  successText?: string,
) => Promise<boolean>

export function hasHealthData({ osobowa, zgodaMedyczna }: Sprawa): boolean {
  return osobowa && zgodaMedyczna?.jest === true
}

const errorKeys: Partial<Record<string, string>> = {
  'brak-zgody-medycznej': 'szkody.sprawa.brakZgody',
  'sprawa-usunieta': 'szkody.sprawa.usunieta',
  'decyzja-z-wyplata': 'szkody.sprawa.decyzjaZWyplata',
  'wyplata-zmieniona': 'szkody.wyplaty.zmieniona',
  'plik-za-duzy': 'szkody.sprawa.plikZaDuzy',
  plik_za_duzy: 'szkody.sprawa.plikZaDuzy',
  typ_niedozwolony: 'szkody.sprawa.zlyTyp',
  pdf_aktywna_tresc: 'szkody.sprawa.zlyTyp',
}

async function readCase({ ctx, id, wlasciciel }: OpenedCase): Promise<ReadCase> {
  const [sprawa, zdarzenia, dokumenty] = await Promise.all([
    wczytajSprawe(ctx, id),
    wczytajZdarzeniaSprawy(ctx, id),
    wczytajDokumentySprawy(ctx, id),
  ])
  if (!sprawa) throw new Error('The claim is gone')
  const medyczna = wlasciciel && hasHealthData(sprawa) ? await wczytajCzescMedyczna(ctx, id).catch(logged) : null
  return { sprawa, zdarzenia, dokumenty, medyczna }
}

function logged(failure: unknown): null {
  console.error('[szkody] sprawa', failure)
  return null
}

/** The case with its log and documents, read anew after everything that was done to it. */
export function useCase(opened: OpenedCase) {
  const { t } = useText()
  const { id, wlasciciel } = opened
  const [sprawa, setSprawa] = useState(opened.wstepna)
  const [read, setRead] = useState<ReadCase | null>(null)
  const [readingFailed, setReadingFailed] = useState(false)
  const [error, setError] = useFailure(sprawa?.leadName ?? '')
  const [running, setRunning] = useState<readonly string[]>([])
  const newestReading = useRef(0)

  /** Until a reading has succeeded, what was shown before stays. */
  function load(): Promise<void> {
    const reading = ++newestReading.current
    return readCase(opened)
      .catch(logged)
      .then((result) => {
        if (reading !== newestReading.current) return
        if (result) {
          setSprawa(result.sprawa)
          const mayShow = hasHealthData(result.sprawa)
          setRead((old) => ({ ...result, medyczna: result.medyczna ?? (mayShow ? (old?.medyczna ?? null) : null) }))
        }
        const isWhole = result && (result.medyczna || !wlasciciel || !hasHealthData(result.sprawa))
        setReadingFailed(!isWhole)
      })
  }

  const loadFirst = useEffectEvent(load)
  useEffect(() => void loadFirst(), [id])

  function take(changed: Sprawa | void): null {
    if (changed) {
      setSprawa(changed)
      opened.onZmiana(changed)
    }
    return null
  }

  function textOf(failure: unknown): string {
    const errorKey = failure instanceof ClaimError ? errorKeys[failure.code] : undefined
    return errorKey ? t(errorKey) : failureText(failure, t('szkody.sprawa.bladZapisu'))
  }

  const wykonajAkcjeSprawy: WykonajAkcjeSprawy = async (key, action, successText) => {
    setRunning((keys) => [...keys, key])
    setError('')
    let isDeleted = false
    const failureShown = await action().then(take, (failure: unknown) => {
      console.error('[szkody]', key, failure)
      isDeleted = failure instanceof ClaimError && failure.code === 'sprawa-usunieta'
      return textOf(failure)
    })
    // After a failure too: a part may be stored, such as a file that could not be ticked off. Of a claim that was deleted
    // elsewhere the fields stay with what was typed in them, and only the lists drop it.
    if (isDeleted && sprawa) opened.onZmiana(sprawa)
    else await load()
    setRunning((keys) => keys.toSpliced(keys.indexOf(key), 1))
    if (failureShown !== null) setError(failureShown)
    else if (successText) setAiToast({ type: 'success', message: successText })
    return failureShown === null
  }

  return {
    sprawa,
    zdarzenia: read?.zdarzenia,
    dokumenty: read?.dokumenty,
    medyczna: read?.medyczna,
    error,
    showError: setError,
    readingFailed,
    load,
    wykonajAkcjeSprawy,
    isRunning: (key: string) => running.includes(key),
    /** Something else is being saved. */
    isBlocked: (key: string) => running.some((other) => other !== key),
  }
}
