import { useEffect, useEffectEvent, useRef } from 'react'
import { translate, withColon } from '@/core/texts/text'
import { whatStandsInstead } from '@/leads/meetings/calendarEntries'
import { db, type LateArrival, type LateRefusal, onLateArrival, onLateRefusal } from '@/platform/database'
import { giveBack } from '@/ui/lostTexts'
import { nameOfClient } from '../handlers/nameOfClient'
import type { BinderProps } from '../root'
import { clientOfWrites, notedInTrash, outdatedWork, refusedWords } from '../handlers/refusedWords'

/** What waited for one connection arrives within that. */
const atOnceMs = 60_000

/** A write that waited for the connection was refused: he is told whose it was, and gets his words back. */
export default function RefusedWrites({ root }: BinderProps) {
  const told = useRef({ at: 0, names: new Map<string, string[]>() })

  /** Of several clients it says the same once, and stays until he has read it. */
  function tellOf(name: string, sentence: string) {
    const { at, names } = told.current
    if (Date.now() - at > atOnceMs) names.clear()
    told.current.at = Date.now()
    names.set(sentence, [...new Set([...(names.get(sentence) ?? []), name])].filter(Boolean))
    const lines = [...names].map(([text, about]) =>
      about.length > 0 ? `${withColon(about.join(', '))} ${text}` : text,
    )
    root.setAiToast({ type: 'warning', stays: true, message: lines.join('\n\n') })
  }

  const tell = useEffectEvent(async ({ error, paths, writes }: LateRefusal) => {
    const changedByOther = error.code === 'aborted' && (await whatStandsInstead(db, paths[0]))
    if (changedByOther) return tellOf('', changedByOther)
    const { leadId, leadName } = clientOfWrites(writes)
    const name = leadName || (leadId ? nameOfClient(root, leadId) : '')
    const outdated = outdatedWork(writes)
    // The history's words about it are not his.
    const words = refusedWords(writes, !outdated)
    if (words) giveBack(name, words)
    if (words && !outdated) return
    const isOutdated = outdated && error.code === 'aborted'
    tellOf(name, translate(isOutdated ? outdated : 'sek.App.zmianaZrobionaBezPolaczeniaOdrzucona'))
  })
  const tellOfTrash = useEffectEvent((arrival: LateArrival) => {
    const leadId = notedInTrash(arrival)
    if (leadId) tellOf(nameOfClient(root, leadId), translate('sek.App.notatkaWKoszu'))
  })
  useEffect(() => onLateRefusal(db, (refusal) => void tell(refusal)), [])
  useEffect(() => onLateArrival(db, tellOfTrash), [])
  return null
}
