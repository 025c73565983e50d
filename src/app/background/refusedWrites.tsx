import { useEffect, useEffectEvent } from 'react'
import { translate, withColon } from '@/core/texts/text'
import { whatStandsInstead } from '@/leads/meetings/calendarEntries'
import { db, type LateRefusal, onLateRefusal } from '@/platform/database'
import { giveBack } from '@/ui/lostTexts'
import { nameOfClient } from '../handlers/nameOfClient'
import type { BinderProps } from '../root'
import { clientOfWrites, refusedWords } from '../handlers/refusedWords'

/** A write that waited for the connection was refused: he is told whose it was, and gets his words back. */
export default function RefusedWrites({ root }: BinderProps) {
  const tell = useEffectEvent(async ({ error, paths, writes }: LateRefusal) => {
    const changedByOther = error.code === 'aborted' && (await whatStandsInstead(db, paths[0]))
    if (changedByOther) return root.setAiToast({ type: 'error', message: changedByOther })
    const { leadId, leadName } = clientOfWrites(writes)
    const name = leadName || (leadId ? nameOfClient(root, leadId) : '')
    const words = refusedWords(writes)
    if (words) return giveBack(name, words)
    const message = translate('sek.App.zmianaZrobionaBezPolaczeniaOdrzucona')
    root.setAiToast({ type: 'error', message: name ? `${withColon(name)} ${message}` : message })
  })
  useEffect(() => onLateRefusal(db, (refusal) => void tell(refusal)), [])
  return null
}
