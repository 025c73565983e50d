import { useCallback, useEffect, useRef, useState } from 'react'
import { type RequestConfirm, isConfirmed } from '@/ui/confirmRequest'
import { changedValues } from '@/core/merging/changedValues'
import type { Stored } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import { mergedDraftApk } from '@/core/needs/mergedDraftApk'
import {
  type AgentApk,
  type DokumentApk,
  normalizujDokumentApk,
  isEmptyDraft,
  nowyDokumentApk,
  renamedClient,
  scalSzkicApk,
  type WersjaApk,
} from '@/core/needs/needsDocument'
import { leadPath } from '@/core/database/paths'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { nowIso, warsawToday } from '@/core/time/today'
import { dataPL } from '@/core/time/formatDates'
import { errorMessage } from '@/core/texts/userError'
import { writeSoon } from '@/ui/writeSoon'
import { db, listenDocument, readDocument, updateDocument } from '@/platform/database'
import { draftApkFromNotes } from '@/voice/draftApkFromNotes'
import { kontekstApkZKarty, odrzucBezDowodow } from '../evidence/odrzucBezDowodow'

export type DraftPhase = 'czekam' | 'robie' | 'gotowy' | 'wczytany' | 'brak_zrodel' | 'blad' | 'poprawka'

const autosaveMs = 2000
const retryMs = 5000
const shortestContext = 20

interface StoredDraft {
  form?: unknown
  zapisano?: string
  /** The e-mail of whoever wrote it last, whose own data `form.agent` holds. */
  autor?: string
  /** These data as his profile had them. Drafts of earlier versions lack it. */
  zProfilu?: Partial<AgentApk>
}

interface Inputs {
  lead: Lead
  poprzednia: Stored<WersjaApk> | null
  user: SessionUser
  requestConfirm: RequestConfirm
}

/**
 * What the agent has not typed of his own data comes from his profile. Of a draft that a colleague began the answers stay
 * and the agent does not: whoever approves the document stands in it.
 */
function agentOf(stored: AgentApk, { autor, zProfilu }: StoredDraft, profile: AgentApk, email: string): AgentApk {
  if (autor !== email) return profile
  // Where nobody knows what he has typed, it is what his profile lacks.
  const isTyped = (name: string) => zProfilu || !profile[name as keyof AgentApk]
  const typed = Object.entries(changedValues(zProfilu ?? {}, stored)).filter(([name, value]) => value && isTyped(name))
  return { ...profile, ...Object.fromEntries(typed) }
}

const draftOf = (lead: LeadFields | null): StoredDraft | null => {
  const draft = lead?.analizaSzkic as StoredDraft | undefined
  return draft?.form && typeof draft.form === 'object' ? draft : null
}

/** The form of the editor: where it starts, what the notes add to it, and how it is kept on the client's record. */
export function useNeedsDraft({ lead: given, poprzednia, user, requestConfirm }: Inputs) {
  // The compiler forgets its functions with a switch of language, and the form would be read anew over what was typed.
  'use no memo'
  const [form, setForm] = useState<DokumentApk | null>(null)
  const [lead, setLead] = useState<Lead>(given)
  const [phase, setPhase] = useState<DraftPhase>('czekam')
  const [savedAt, setSavedAt] = useState('')
  const [isChanged, setIsChanged] = useState(false)
  // Until the record has been read, a draft may be there, to which only what is typed here may be added.
  const [isRecordKnown, setIsRecordKnown] = useState(false)
  /** What the record holds, as far as this page knows. */
  const saved = useRef<DokumentApk | null>(null)
  const savedTime = useRef('')
  /** Goes with each write, so that what others have answered since stays. */
  const madeOn = useRef<DokumentApk | null>(null)
  const fromProfile = useRef<AgentApk>(undefined)
  const pending = useRef<(() => Promise<unknown>) | null>(null)
  /** Counts what fills the form by itself: an older draft that arrives late is dropped. */
  const filling = useRef(0)
  const leadId = given.id
  const changedByHand = useRef(false)
  function change(edit: (form: DokumentApk) => DokumentApk) {
    changedByHand.current = true
    setIsChanged(true)
    setForm((current) => current && edit(current))
  }
  const isCorrection = !!poprzednia

  const { email } = user
  const know = useCallback(
    (fresh: DokumentApk, draft: StoredDraft) => {
      const { dane } = normalizujDokumentApk({ ...fresh, ...(draft.form as object) })
      const opened = { ...dane, agent: agentOf(dane.agent, draft, fresh.agent, email) }
      fromProfile.current = fresh.agent
      // What his profile has now is written as a change of his: else the server would keep what it had before.
      saved.current = madeOn.current = draft.autor === email ? dane : opened
      savedTime.current = draft.zapisano ?? ''
      return opened
    },
    [email],
  )

  const load = useCallback(
    (source: LeadFields, fresh: DokumentApk, draft: StoredDraft) => {
      filling.current++
      const opened = know(fresh, draft)
      setForm({ ...opened, klient: renamedClient(source, draft.zapisano) ?? opened.klient })
      setSavedAt(draft.zapisano ?? '')
      setPhase('wczytany')
    },
    [know],
  )

  /** Adds to the form what the notes tell, or makes it `anew`: then the old one stays until the new one is there. */
  async function draftFromNotes(source: Lead, base: DokumentApk, anew = false) {
    const context = kontekstApkZKarty(source)
    if (context.trim().length < shortestContext) return setPhase('brak_zrodel')
    setPhase('robie')
    // What was typed before is in the stored draft.
    setIsChanged((isTyped) => isTyped && isCorrection)
    const turn = ++filling.current
    try {
      const { szkic, usuniete } = odrzucBezDowodow(
        await draftApkFromNotes(context, dataPL(warsawToday()), source),
        context,
      )
      if (usuniete.length > 0) console.warn('[analiza potrzeb] odrzucono spoza źródeł:', usuniete.join('; '))
      if (isEmptyDraft(szkic)) throw new Error('nothing was read')
      if (turn !== filling.current) return
      setForm((current) =>
        anew && form && current
          ? { ...scalSzkicApk(base, szkic), ...changedValues(form, current) }
          : scalSzkicApk(current ?? base, szkic),
      )
      setPhase('gotowy')
    } catch (error) {
      console.error('[analiza potrzeb] szkic', error)
      if (turn === filling.current) setPhase('blad')
    }
  }

  const open = useRef({ draftFromNotes, user, poprzednia, given, requestConfirm })
  useEffect(() => {
    open.current = { draftFromNotes, user, poprzednia, given, requestConfirm }
  })

  useEffect(() => {
    let isCurrent = true
    let timer: ReturnType<typeof setTimeout>
    const { user: agent, poprzednia: previous, given: passed } = open.current

    async function tryAgain(isTouched: () => boolean) {
      const record = await readDocument<LeadFields>(db, leadPath(leadId)).catch(() => undefined)
      if (!isCurrent) return
      if (record === undefined) {
        timer = setTimeout(() => void tryAgain(isTouched), retryMs)
        return
      }
      if (record) setLead({ ...record, id: leadId })
      // Of what was written here meanwhile the server has made one draft with any other, which `listenDocument` brings.
      const draft = previous || savedTime.current ? null : draftOf(record)
      const question = translate('sek.AnalizaPotrzeb.wczytacZapisanySzkic')
      if (draft) {
        const isWanted = !isTouched() || (await isConfirmed(open.current.requestConfirm, question))
        // Else his own takes its place.
        const source = record ?? passed
        const fresh = nowyDokumentApk(source, agent)
        if (isWanted) load(source, fresh, draft)
        else know(fresh, draft)
      }
      if (isCurrent) setIsRecordKnown(true)
    }

    async function start() {
      const record = await readDocument<LeadFields>(db, leadPath(leadId)).catch(() => undefined)
      if (!isCurrent) return
      const source: Lead = record ? { ...record, id: leadId } : passed
      const fresh = nowyDokumentApk(source, agent, previous)
      setLead(source)
      setIsRecordKnown(record !== undefined)
      if (record === undefined) void tryAgain(() => changedByHand.current)
      const draft = draftOf(source)
      if (draft && !previous) return load(source, fresh, draft)
      madeOn.current = fresh
      fromProfile.current = fresh.agent
      setForm(fresh)
      if (!previous) return open.current.draftFromNotes(source, fresh)
      setPhase('poprawka')
      // Somebody has written it without a connection, while a colleague approved this version.
      const question = translate('sek.AnalizaPotrzeb.wczytacZapisanySzkic')
      if (!draft || !(await isConfirmed(open.current.requestConfirm, question)) || !isCurrent) return
      load(source, fresh, draft)
      setPhase('poprawka')
    }
    void start()
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [leadId, load, know])

  const save = useCallback(
    async (next: DokumentApk) => {
      pending.current = null
      const zapisano = nowIso()
      savedTime.current = zapisano
      const over = madeOn.current
      madeOn.current = next
      try {
        const autor = open.current.user.email ?? ''
        const analizaSzkic = { form: next, zapisano, autor, zProfilu: fromProfile.current, over }
        await updateDocument(db, leadPath(leadId), { analizaSzkic })
        // What others have written may have come before the answer.
        if (madeOn.current === next) saved.current = next
        setSavedAt(zapisano)
        return true
      } catch (error) {
        madeOn.current = saved.current ?? over
        console.warn('[analiza potrzeb] zapis szkicu', errorMessage(error))
        return false
      }
    },
    [leadId],
  )

  const saveNow = useCallback(() => void pending.current?.(), [])
  // Before the next effect ends, which gives up what is waiting.
  useEffect(() => saveNow, [saveNow])
  const canSave = isRecordKnown || isChanged || savedAt !== ''
  const isKept = !isCorrection && canSave && ['gotowy', 'wczytany', 'brak_zrodel', 'blad'].includes(phase)
  useEffect(() => {
    if (!form || !isKept || sameValue(form, saved.current)) return
    const waiting = writeSoon(() => save(form), autosaveMs)
    pending.current = waiting.now
    return waiting.cancel
  }, [form, isKept, save])

  // The same draft may be open on another device or with an assistant. What is being changed here stays.
  useEffect(() => {
    if (!isKept) return
    return listenDocument<LeadFields>(db, leadPath(leadId), ({ record }) => {
      const draft = draftOf(record)
      if (!record || !draft?.zapisano || draft.zapisano <= savedTime.current) return
      const before = madeOn.current
      const theirs = know(nowyDokumentApk(record, open.current.user), draft)
      pending.current = null
      setForm((mine) => mine && mergedDraftApk({ opened: before ?? mine, edited: mine }, theirs))
      setSavedAt(draft.zapisano)
    })
  }, [isKept, leadId, know])

  return {
    form,
    change,
    lead,
    phase,
    savedAt,
    /** A correction is kept nowhere before it is approved, and nothing is while the notes are being read. */
    isUnsaved: isChanged && (isCorrection || phase === 'robie'),
    canSave,
    saveNow: () => (form ? save(form) : Promise.resolve(false)),
    forget() {
      pending.current = null
      setPhase('czekam')
    },
    addFromNotes: () => form && draftFromNotes(lead, form),
    startAnew() {
      const fresh = nowyDokumentApk(lead, null)
      return draftFromNotes(lead, { ...fresh, agent: form?.agent ?? fresh.agent }, true)
    },
  }
}
