/*
 * Shows and edits the agreement template of an office, or of an agent who works alone. The outer
 * component reads the stored versions, picks the one in force or falls back to the built-in text,
 * and holds the draft. The inner editor changes that draft by typing, by inserting placeholders or
 * by loading a file, and sends it to the server. Saving calls back to the outer component, which
 * reads the versions again. The draft has to live outside the editor, because the editor is
 * mounted only while a list of versions is at hand.
 */
import { FileText } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { where, type Stored } from '@/core/database/documents'
import type { Replaced } from '@/core/merging/mergeForm'
import { referrerTemplatesCollection } from '@/core/database/paths'
import type { WzorUmowyPolecajacego } from '@/core/records/referrer'
import { wbudowanyWzorUmowy } from '@/core/referrers/builtInAgreement'
import {
  brakujacePolaWzoru,
  maksDlugoscUmowy,
  obowiazujacyWzor,
  polaWzoru,
  wypelnijUmowe,
} from '@/core/referrers/referrerAgreement'
import { zdanieWarunku, zdanieWynagrodzenia } from '@/core/referrers/referrerTerms'
import { dataPl } from '@/core/time/formatDates'
import { errorMessage } from '@/core/texts/userError'
import { db, readList } from '@/platform/database'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Chip } from '@/ui/Chip'
import { Dialog } from '@/ui/Dialog'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Section } from '@/ui/Section'
import { Textarea } from '@/ui/Textarea'
import { sendForm } from '@/ui/saveForm'
import { useDraft } from '@/ui/useDraft'
import { useBusy } from '@/ui/useBusy'
import { useFilePicker } from '@/ui/useFilePicker'
import { useLatest } from '@/ui/useLive'
import { wywolajPolecajacyMenadzer } from '../callServer'
import { useEtykietyPolecajacych } from '../useEtykietyPolecajacych'
import { wczytajUmoweZPliku } from './readAgreementFile'

interface Props {
  /** The office; without it the agent who works alone. */
  orgId?: string
  uid: string
  nazwaBiura?: string
}

type Versions = Stored<WzorUmowyPolecajacego>[]

/**
 * Made-up terms for the preview; both sentences about pay and condition are built from them, so
 * the two agree with each other.
 */
const sampleTerms = { typ: 'procent_prowizji', wartosc: 20, warunek: 'po_oplaceniu_1_skladki' } as const

/**
 * Fills the template through wypelnijUmowe with invented people and today's date. An office name
 * that is missing or empty becomes 'Biuro', which is also what an agent without an office sees.
 */
function sampleAgreement(template: string, office = ''): string {
  return wypelnijUmowe(template, {
    biuro: office || 'Biuro',
    agent: 'Anna Zielińska',
    polecajacy: 'Jan Przykładowy',
    wynagrodzenie_zdanie: zdanieWynagrodzenia(sampleTerms),
    warunek: zdanieWarunku(sampleTerms),
    data: dataPl(new Date()),
  })
}

/** The agreement that every new referrer gets to accept. */
export function EdytorWzoruUmowy(props: Props) {
  const { orgId, uid } = props
  const { T } = useEtykietyPolecajacych()
  // Three cases: null until the first answer, 'failed' after an error, otherwise the list. An
  // empty list is a good answer too, and leads to the built-in text.
  const [versions, setVersions] = useState<Versions | 'failed' | null>(null)
  // Counted up to make the effect below read again; the number itself is not shown.
  const [attempt, setAttempt] = useState(0)
  const latest = useLatest()

  useEffect(() => {
    // With an orgId the office's templates are read, without it those filed under the agent's uid.
    const whose = orgId ? where('orgId', '==', orgId) : where('agentUid', '==', uid)
    latest(readList<WzorUmowyPolecajacego>(db, [referrerTemplatesCollection], [whose])).then(
      setVersions,
      (error: unknown) => {
        console.warn('[Polecający] wzory umów:', errorMessage(error))
        setVersions('failed')
      },
    )
  }, [orgId, uid, attempt, latest])

  const inForce = Array.isArray(versions) ? obowiazujacyWzor(versions, orgId) : null
  // While versions is null this ends as null and the caption stays empty. An empty list is truthy,
  // so it gets the label of the built-in template.
  const state =
    versions === 'failed'
      ? T('wzorBladWczytania')
      : inForce
        ? T(orgId ? 'wzorBiura' : 'wzorAgenta', { n: inForce.wersja })
        : versions && T('wzorKELVO')
  // Leaves versions as it is until the new answer comes, so after a save the editor stays mounted
  // and its success notice stays visible.
  const reload = () => setAttempt((count) => count + 1)
  // As a text area gives it back.
  const stored = (inForce?.tresc ?? wbudowanyWzorUmowy).replaceAll('\r\n', '\n')
  // Folding the card away must not lose what was typed.
  const [text, setText, draft] = useDraft(null, orgId || uid, stored)

  return (
    <div className="panel px-4">
      <Section
        icon={FileText}
        title={
          <>
            {T(orgId ? 'wzorUmowy' : 'wzorUmowyAgenta')}
            <span className="caption block font-normal">{state}</span>
          </>
        }
      >
        {versions === 'failed' && <LoadFailed title={T('wzorBladWczytania')} onRetry={reload} />}
        {!versions && <Loading />}
        {Array.isArray(versions) && (
          <Editor {...props} stored={stored} text={text} setText={setText} isChanged={draft.isTyped} onSaved={reload} />
        )}
      </Section>
    </div>
  )
}

/**
 * The text and its setter come from the parent; the editor itself holds just the notice, the
 * preview switch and the busy state.
 */
interface EditorProps extends Props {
  stored: string
  text: string
  setText: (text: string) => void
  /**
   * Whether the draft holds something typed; without it the save button stays disabled.
   */
  isChanged: boolean
  onSaved: () => void
}

function Editor({ orgId, nazwaBiura, stored, text, setText, isChanged, onSaved }: EditorProps) {
  const { T } = useEtykietyPolecajacych()
  const [notice, setNotice] = useState<{ tone: 'danger' | 'success' | 'info'; text: string } | null>(null)
  const [isPreviewed, setIsPreviewed] = useState(false)
  const [busy, run] = useBusy()
  const area = useRef<HTMLTextAreaElement>(null)
  // Worked out from the current text on each render, so the warning and the lock on saving follow
  // the typing at once.
  const missing = brakujacePolaWzoru(text)

  // Shared by loading a file and saving: clears the old notice, then turns a rejection into a
  // danger notice. Steps after the failing one in the action are skipped, so the draft stays as it
  // was.
  const act = (action: () => Promise<void>) =>
    run(async () => {
      setNotice(null)
      await action().catch((error: unknown) => setNotice({ tone: 'danger', text: errorMessage(error) }))
    })

  const { fileInput, openPicker } = useFilePicker({
    accept: '.docx,.pdf,.txt,.md',
    // A missing file needs no check here, since wczytajUmoweZPliku refuses undefined with its own
    // message.
    onFiles: ([file]) =>
      void act(async () => {
        const { tekst, dopisano } = await wczytajUmoweZPliku(file)
        // Replaces the whole draft, but only once the file has been read and accepted. Nothing is
        // saved yet; the notice differs when an attachment was added to the text.
        setText(tekst)
        setNotice({ tone: 'info', text: T(dopisano ? 'plikWczytanyZalacznik' : 'plikWczytany', { nazwa: file.name }) })
      }),
  })

  const save = () =>
    act(async () => {
      // Sends the wording that the edit started from, as przed, next to the new one.
      const request = { akcja: 'zapiszWzorUmowy', tresc: text, przed: { tresc: stored } }
      const answer = await sendForm(
        (pokazane) => wywolajPolecajacyMenadzer<{ wersja: number; zastapi?: Replaced[] }>({ ...request, pokazane }),
        ({ zastapi }) => zastapi,
      )
      // Without an answer nothing is reported as saved and the versions are not read again.
      if (!answer) return
      setNotice({ tone: 'success', text: T('wzorZapisany', { n: answer.wersja }) })
      onSaved()
    })

  // Puts the placeholder in place of the selection, or at the cursor when nothing is selected. In
  // 'Hello world' with 6 to 11 selected, '{agent}' gives 'Hello {agent}' and the cursor lands at 6
  // + 7 = 13.
  function insert(place: string) {
    const field = area.current
    // Without the field the placeholder goes to the end of the text.
    const start = field?.selectionStart ?? text.length
    const end = field?.selectionEnd ?? text.length
    setText(text.slice(0, start) + place + text.slice(end))
    // The field is controlled, so the cursor is set a frame later, when the new value should be in
    // it; set at once, it would be placed in the old text.
    requestAnimationFrame(() => {
      field?.focus()
      field?.setSelectionRange(start + place.length, start + place.length)
    })
  }

  return (
    <div className="flex flex-col gap-3 pb-4">
      <p className="text-sm text-muted">{T(orgId ? 'wzorOpisBiura' : 'wzorOpisAgenta')}</p>
      <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
        <Button size="sm" disabled={busy} onClick={openPicker}>
          {T('wczytajPlik')}
        </Button>
        {fileInput}
        <span className="caption">{T('wczytajPlikPodp')}</span>
      </div>
      {notice && <Banner tone={notice.tone}>{notice.text}</Banner>}
      <div className="flex flex-wrap gap-1.5">
        {polaWzoru.map((place) => (
          <Chip key={place} onClick={() => insert(place)}>
            {place}
          </Chip>
        ))}
      </div>
      <Textarea
        ref={area}
        aria-label={T('trescUmowy')}
        rows={14}
        maxLength={maksDlugoscUmowy}
        className="font-mono text-sm"
        value={text}
        onChange={setText}
      />
      {missing.length > 0 && (
        <p className="text-sm text-danger-text">{T('wzorBrakPol', { pola: missing.join(', ') })}</p>
      )}
      <div className="flex flex-wrap gap-2">
        <Button onClick={() => setText(wbudowanyWzorUmowy)}>{T('przywrocWzor')}</Button>
        <Button onClick={() => setIsPreviewed(true)}>{T('podglad')}</Button>
        <Button
          variant="primary"
          className="@2xl/area:ml-auto"
          disabled={busy || missing.length > 0 || !isChanged}
          onClick={save}
        >
          {T('zapiszWzor')}
        </Button>
      </div>
      {isPreviewed && (
        <Dialog title={T('podgladWzoru')} size="lg" onClose={() => setIsPreviewed(false)}>
          <p className="text-sm whitespace-pre-wrap">{sampleAgreement(text, nazwaBiura)}</p>
        </Dialog>
      )}
    </div>
  )
}
