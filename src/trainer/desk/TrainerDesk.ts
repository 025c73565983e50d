// Runs the talks of the trainer's screen, also while another view shows.
import { beforeSignOut } from '@/platform/beforeSignOut'
import type { TrainerLeadContext, TrainerMode } from '@/core/records/trainer'
import { intlLocale, translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { isAiFunctionEnabled, isDictationEnabled, notifyAiDisabled } from '@/platform/aiFlags'
import { db } from '@/platform/database'
import { createRecogniser } from '@/platform/speechRecogniser'
import type { ProduktKatalogu } from '@/terms/catalogue'
import { setAiToast } from '@/ui/aiToast'
import { NoTrainerModel } from '../askTrainerModel'
import { BladPrzepisywania } from '../engine/transcribeSegment'
import type { PoziomyKanalow } from '../engine/conversation'
import { BladSluchacza, type SluchaczSpotkania, uruchomSluchacza } from '../engine/listener'
import { type WpisRozmowy, zlozTranskrypcje } from '../engine/transcript'
import { HintLoop } from '../live/HintLoop'
import { askForHint } from '../live/liveHintRequest'
import { loadInsurerOwuContext, owuContextForFragment } from '../live/owuContext'
import { clearPrompterHint, writePrompterHint } from '../live/prompterDocument'
import { Store } from '../Store'
import { summarizeConversation, type TalkSummary } from '../summary/summarizeConversation'
import { noNotes, readClientNotes, type TalkContext } from '../talkContext'
import { liveHintPrompt } from '../texts/trainerPrompts'
import {
  type DeskState,
  emptyDesk,
  endOf,
  type HeardTalk,
  leadOnScreen,
  nothingHeard,
  type Talk,
  type UnfiledNote,
} from './deskState'
import { forgetTalk, keepTalk, keptTalks } from './keptTalks'
import { type ListeningFailure, SpeechListening } from './SpeechListening'

export interface DeskDeps {
  /** Empty in a support session: what the trainer keeps is nobody else's. */
  uid: string
  /**
   * A rejection is what sends the note to `unfiled`, so a write that fails has to reject and not
   * resolve.
   */
  onSaveCallSummaryToLead: (leadId: string, text: string) => Promise<void>
  /**
   * Nobody waits for it: a rejection is only logged, and the summary still counts as finished.
   */
  onAnalyzeForCalendar: (text: string, leadId: string, skipNote: boolean, editedNote: boolean) => Promise<void>
}

/**
 * Characters after trimming, both for keeping a talk and for summing it up: 80 pass, 79 do not.
 */
const shortestTalk = 80
const hintsKept = 60
const silence: PoziomyKanalow = { agent: 0, klient: 0 }

/**
 * Sound comes in by two roads: `toggleListening` for dictation and live hints,
 * `startMeetingListening` for a shared meeting. Both open a talk with `begin` and write
 * `transcript`; at the end `keepHeard` puts a long enough talk that is not live among the waiting
 * ones, and `summarize` turns it into a summary. Asynchronous steps take the `life` signal or a
 * token when they start and compare it after waiting, so that a late answer does not overwrite
 * newer state.
 */
export class TrainerDesk extends Store<DeskState> {
  /**
   * A store of its own, so that the stream of sound levels does not pass through the state of the
   * desk.
   */
  readonly levels = new Store(silence)
  /**
   * The array is also a token: `chooseCompany` compares it to see whether its answer is still
   * wanted.
   */
  private products: readonly ProduktKatalogu[] = []
  private speech: SpeechListening | null = null
  private hints: HintLoop | null = null
  private meeting: SluchaczSpotkania | null = null
  /**
   * Work under way holds the signal of the opening in which it began, so replacing the controller
   * does not revive it.
   */
  private life = new AbortController()
  /**
   * Number of the newest summary, which alone may write `progress`.
   */
  private summaries = 0
  private entries: WpisRozmowy[] = []
  /**
   * Id of the client whose notes are loaded or loading; undefined when there is no client.
   */
  private notesOf: string | undefined
  /**
   * Does not reject when the notes cannot be read, as `followLead` turns that into `noNotes`.
   * `summarize` waits for it.
   */
  private reading = Promise.resolve(noNotes)
  /** A client came while a live talk ran, which cannot be written to his card. */
  private leavesLive = false

  constructor(private readonly deps: DeskDeps) {
    super({ ...emptyDesk, waiting: keptTalks(deps.uid) })
  }

  /** Until the returned function is called, which lets go of every microphone, whatever is under way. */
  open = (): (() => void) => {
    this.life = new AbortController()
    const close = () => this.close()
    const forget = beforeSignOut(close)
    // Aborting `life` removes this listener too, so `close` need not do it.
    addEventListener('pagehide', this.keepHeard, { signal: this.life.signal })
    return () => {
      forget()
      close()
    }
  }

  private close(): void {
    // A second time, at sign-out, it would leave on the device what has just been deleted there.
    if (this.life.signal.aborted) return
    // Must come before the abort: a meeting that is just finishing stops at the aborted signal and
    // would not keep its text itself.
    this.keepHeard()
    const { mode, activity } = this.get()
    this.life.abort()
    this.speech?.stop()
    this.hints?.stop()
    this.meeting?.porzuc()
    // Callbacks that still arrive, such as the queued end in `breakOff`, find no `speech` and do
    // nothing.
    this.speech = this.hints = this.meeting = null
    if (mode === 'live' && activity === 'listening') void clearPrompterHint(this.deps.uid)
    this.set({ activity: 'idle', progress: null })
  }

  link = (linked: TrainerLeadContext | null): void => {
    const { activity, talk, mode } = this.get()
    const isHeard = activity === 'starting' || activity === 'listening'
    // Only a talk without a client takes the linked one. Begun with none, it gets A when A is
    // linked; if B follows, `linked` is B and the talk stays with A.
    this.set({ linked, ...(isHeard && talk && !talk.lead && linked && { talk: { ...talk, lead: linked } }) })
    if (linked && mode === 'live') this.leavesLive = true
    // During a talk the change of mode is put off, and `endListening` makes it.
    if (activity === 'idle') this.leaveLive()
    this.followLead()
  }

  private leaveLive(): void {
    if (this.leavesLive) this.set({ mode: 'record', flavour: 'insurance' })
    this.leavesLive = false
  }

  /** The notes of the client on the screen, and never of another. */
  private followLead(): void {
    const leadId = leadOnScreen(this.get())?.id
    // The same client again, or again none, starts no new reading.
    if (leadId === this.notesOf) return
    this.notesOf = leadId
    this.set({ notes: noNotes })
    const reading = leadId ? readClientNotes(db, leadId).catch(withoutNotes) : Promise.resolve(noNotes)
    this.reading = reading
    // With A linked and then B, a slow answer for A finds another promise in `reading` and is
    // dropped.
    void reading.then((notes) => reading === this.reading && this.set({ notes }))
  }

  changeTrainerMode = (mode: TrainerMode): void => {
    // The running talk has its mode fixed already, and `endListening` reads the mode from the
    // state, so the two must not drift apart.
    if (this.get().activity !== 'idle') return
    this.set({ mode, ...(mode !== 'live' && { flavour: 'insurance' }), hints: [], summary: '', notice: '' })
    void clearPrompterHint(this.deps.uid)
  }

  chooseFlavour = (flavour: DeskState['flavour']): void => this.set({ flavour })

  chooseCompany = async (company: string, catalogue: readonly ProduktKatalogu[]): Promise<void> => {
    // `filter` gives a new array at each call, so even the same company chosen twice makes two
    // distinct tokens.
    const products = catalogue.filter((product) => product.company === company)
    this.products = products
    this.set({ company, terms: '', isLoadingTerms: products.length > 0 })
    // Without the terms the trainer still works: a failed load leaves them empty and ends the
    // loading sign.
    const terms = await loadInsurerOwuContext(db, products).catch((error: unknown) => {
      console.warn('[TrenerAI] OWU:', error)
      return ''
    })
    // An earlier choice that answers late leaves both the terms and the loading sign to the newer
    // one.
    if (this.products === products) this.set({ terms, isLoadingTerms: false })
  }

  clearTrainerScreen = (): void => {
    this.speech?.forget()
    this.hints?.forget()
    this.entries = []
    const { activity, progress, talk, segments, failedSegments } = this.get()
    const isUnderWay = activity !== 'idle' || progress !== null
    // A running talk goes on after the clearing. Its `talk` must stay, since
    // `finishMeetingListening` builds on it, and so must its segment counts. Talks in `waiting`
    // are not touched.
    this.set({ ...nothingHeard, segments, failedSegments, hints: [], talk: isUnderWay ? talk : null })
    void clearPrompterHint(this.deps.uid)
  }

  private begin(zgoda: Date | null): void {
    const { mode, linked } = this.get()
    this.leavesLive = false
    // A new object for each talk: `summarize` compares identities to learn whether another talk
    // has begun meanwhile.
    this.set({ talk: { startedAt: nowIso(), mode, lead: linked, zgoda, liczby: null, isSummedUp: false } })
    this.followLead()
  }

  toggleListening = (): void => {
    if (this.speech) return this.stopListening()
    if (!mayListen()) return
    const recogniser = createRecogniser()
    // Refused before `begin`, so the talk that is on the screen stays there.
    if (!recogniser) return setAiToast({ type: 'error', message: translate('trenerAI.browserNotSupported') })
    const { mode } = this.get()
    this.begin(null)
    // In live mode an earlier summary stays, as a live talk will not write one over it.
    this.set({ activity: 'listening', transcript: '', notice: '', ...(mode === 'record' && { summary: '' }) })
    this.speech = new SpeechListening(recogniser, {
      onHeard: () => this.takeHeard(),
      onFailure: (reason) => this.breakOff(reason),
    })
    if (mode === 'live') this.hints = this.startHints()
  }

  /** The office may switch it off in mid-talk. */
  private takeHeard(): void {
    // True before the constructor has returned and after the end; in both cases there is nothing
    // to take.
    if (!this.speech) return
    // `transcript` takes finished phrases only, while `shown` also has the one being spoken.
    this.set({ transcript: this.speech.final, shown: endOf(this.speech.text) })
    if (mayListen()) return
    // Ends without a summary, since that would need the model too. A talk long enough waits
    // through `keepHeard`.
    this.endListening()
    this.followLead()
  }

  private stopListening(): void {
    // Read first, because `endListening` may switch live to record, and the live talk would then
    // be summed up.
    const { mode } = this.get()
    this.endListening()
    // No `followLead` here: between the end and the summary the desk is idle, and it would load
    // the notes of a client linked since. `summarize` calls it once `progress` is set.
    if (mode === 'record') void this.summarize()
    else this.followLead()
  }

  private breakOff(reason: ListeningFailure): void {
    // A recogniser that is refused at once fails before anybody holds it.
    queueMicrotask(() => {
      // By now `toggleListening` has stored the listening. Run at once, this would find `speech`
      // null, return, and leave the failed one in place.
      this.endListening()
      this.followLead()
    })
    setAiToast({ type: 'error', message: translate(reason) })
  }

  private endListening(): void {
    const { speech, hints } = this
    if (!speech) return
    const isLive = this.get().mode === 'live'
    // Cleared before stopping, so that a callback out of `stop` does not come back in here.
    this.speech = this.hints = null
    speech.stop()
    hints?.stop()
    // With no finished phrase the state keeps the text it has.
    const heard = speech.final.trim() ? { transcript: speech.final, shown: endOf(speech.final) } : {}
    this.set({ activity: 'idle', flavour: 'insurance', ...heard })
    this.keepHeard()
    if (isLive) void clearPrompterHint(this.deps.uid)
    // Comes last, as it may change the mode that the steps above go by.
    this.leaveLive()
  }

  private startHints(): HintLoop {
    // Fixed for the whole loop, even if the flavour is changed while it runs.
    const isPitch = this.get().flavour === 'pitch'
    return new HintLoop({
      isPitch,
      // Reads `this.speech` at each call; once listening has ended, the loop gets empty text.
      heard: () => ({
        text: this.speech?.text ?? '',
        interim: this.speech?.interim ?? '',
        lastHeardAt: this.speech?.lastHeardAt ?? 0,
      }),
      ask: async (fragment, earlier, given, signal) => {
        const system = isPitch ? (await import('../texts/presentation')).presentationCoachPrompt : liveHintPrompt
        const context = this.context()
        const found = isPitch ? '' : await owuContextForFragment(db, this.products, fragment)
        // The passage found for this fragment goes before the general terms; an empty part leaves
        // no blank gap.
        const terms = [found, context.terms].filter(Boolean).join('\n\n')
        // The search for terms is given no signal, so an end during it is noticed here, before the
        // model is asked.
        signal.throwIfAborted()
        return askForHint({ ...context, terms, system, isPitch, fragment, earlier, given }, signal)
      },
      onAsking: (isAsking) => this.set({ isAsking }),
      onHint: (text) => this.addLiveHint(text),
    })
  }

  private context(): TalkContext {
    const { company, terms, notes } = this.get()
    return { company, terms, notes: notes.text, client: notes.client }
  }

  private addLiveHint(text: string): void {
    const now = new Date()
    const hint = { id: now.getTime(), text, time: now.toLocaleTimeString('pl-PL') }
    // With 60 hints on the screen, the next one pushes out the oldest.
    this.set({ hints: [...this.get().hints, hint].slice(-hintsKept) })
    void writePrompterHint(this.deps.uid, hint, this.get().talk?.lead ?? null)
  }

  startMeetingListening = async (): Promise<void> => {
    if (!mayListen()) return
    // Taken before the wait: by the time the listener has started, `life` may belong to a later
    // opening.
    const { signal } = this.life
    this.entries = []
    // The moment of this call is what `consentLine` later prints as the time of the agent's
    // confirmation.
    this.begin(new Date())
    this.set({ ...nothingHeard, activity: 'starting' })
    try {
      const meeting = await uruchomSluchacza({
        signal,
        jezyk: intlLocale(),
        onWpis: (entry) => {
          this.entries.push(entry)
          // Put together anew from all entries so far, not appended to the text before.
          const transcript = zlozTranskrypcje(this.entries)
          this.set({ transcript, shown: endOf(transcript) })
        },
        onPoziom: (levels) => this.levels.set(levels),
        onStan: (segments) => this.set({ segments }),
        onKoniecUdostepniania: () => void this.finishMeetingListening(),
        onBlad: (error) => signal.aborted || this.noteLostSegment(error),
      })
      this.meeting = meeting
      this.set({ activity: 'listening' })
    } catch (error) {
      // The desk was closed during the start, so there is no screen to tell.
      if (signal.aborted) return
      console.warn('[TrenerAI] start spotkania:', error)
      this.set({ activity: 'idle' })
      setAiToast({ type: 'error', message: startFailure(error) })
      this.followLead()
    }
  }

  private noteLostSegment(error: unknown): void {
    console.warn('[TrenerAI] fragment:', error)
    const { failedSegments } = this.get()
    // Only the first lost segment of a talk can raise a toast, and only if it is `staly`; later
    // ones just count.
    if (failedSegments === 0 && error instanceof BladPrzepisywania && error.staly)
      setAiToast({ type: 'error', message: error.message })
    this.set({ failedSegments: failedSegments + 1 })
  }

  finishMeetingListening = async (): Promise<void> => {
    const { meeting } = this
    const { signal } = this.life
    if (!meeting) return
    // The button and the end of the sharing may come together.
    this.meeting = null
    this.set({ activity: 'finishing' })
    const transcript = await meeting.zakoncz()
    // `close` has already kept the text heard until then.
    if (signal.aborted) return
    this.levels.set(silence)
    const talk: Talk = { ...this.get().talk!, liczby: measured(meeting) }
    this.set({ activity: 'idle', transcript, shown: endOf(transcript), talk })
    // Kept before the summary is tried, so the text is on the device if the page goes away
    // meanwhile.
    this.keepHeard()
    await this.summarize()
  }

  /**
   * May run repeatedly for one talk, say at `pagehide` and again at closing: `startedAt` names the
   * entry, so the later text replaces the earlier. An arrow function, since it is also handed over
   * as a listener.
   */
  private keepHeard = (): void => {
    const { talk, transcript } = this.get()
    if (!talk || talk.mode === 'live' || talk.isSummedUp || transcript.trim().length < shortestTalk) return
    this.letWait(keepTalk(this.deps.uid, talk, transcript))
  }

  private letWait(heard: HeardTalk): void {
    this.set({ waiting: [...this.waitingBut(heard.talk), heard] })
  }

  private waitingBut({ startedAt }: Talk): HeardTalk[] {
    return this.get().waiting.filter(({ talk }) => talk.startedAt !== startedAt)
  }

  /** Takes a talk that waits to the screen. What was there waits in its place, unless it is summed up. */
  summarizeWaiting = ({ talk, transcript }: HeardTalk): void => {
    // The screen's talk must be neither running nor being summed up, or it would be replaced
    // midway.
    if (this.get().activity !== 'idle' || this.get().progress !== null) return
    this.changeTrainerMode(talk.mode)
    this.set({ ...nothingHeard, talk, transcript, shown: endOf(transcript) })
    void this.summarize()
  }

  dropWaiting = ({ talk }: HeardTalk): void => {
    // Both places are cleared; a copy left on the device would be back in `waiting` with the next
    // desk.
    this.set({ waiting: this.waitingBut(talk) })
    forgetTalk(this.deps.uid, talk)
  }

  /** Also for a talk that ended in a failure: what was heard is still there. */
  summarize = async (): Promise<void> => {
    const { talk, transcript } = this.get()
    const { signal } = this.life
    if (!talk || transcript.trim().length < shortestTalk) {
      this.followLead()
      return setAiToast({ type: 'error', message: translate('trenerAI.summaryTooShort') })
    }
    // A second summary gets 2 while the first still has 1: from then on the first neither shows
    // its progress nor clears that of the second.
    const own = ++this.summaries
    // Figures marked `zaKrotko` are withheld from the model.
    const liczby = talk.liczby?.zaKrotko ? null : talk.liczby
    const onProgress = (progress: string) => own === this.summaries && !signal.aborted && this.set({ progress })
    // Off the list while it is being written, but the device copy stays until the result is
    // delivered. A failure puts the talk back.
    this.set({ progress: '', summary: '', notice: '', waiting: this.waitingBut(talk) })
    this.followLead()
    try {
      // Taken right after `followLead`, so it is the reading for this talk's client. A talk begun
      // during the wait may change `notes` in the state, hence the two values override the context
      // below.
      const { text: notes, client } = await this.reading
      const context = { ...this.context(), notes, client }
      const finished = { transcript, maPodpisy: talk.mode === 'meeting', liczby }
      const summary = await summarizeConversation(finished, context, { signal, onProgress })
      signal.throwIfAborted()
      // Another talk has begun since. The summary is then shown as older, and the new talk is not
      // marked as summed up.
      const isSummaryOlder = this.get().talk !== talk
      this.set({
        summary: summary.shown,
        isSummaryOlder,
        ...(!isSummaryOlder && { talk: { ...talk, isSummedUp: true } }),
      })
      // With a client, the device copy goes only after the card has been written, in `file`;
      // without one, the summary on the screen is enough.
      if (talk.lead) await this.handOver(talk.lead, talk, summary)
      else forgetTalk(this.deps.uid, talk)
    } catch (error) {
      if (signal.aborted) return
      this.letWait(keepTalk(this.deps.uid, talk, transcript))
      console.error('Błąd podsumowania rozmowy:', error)
      if (error instanceof NoTrainerModel) this.set({ notice: error.message })
      setAiToast({ type: 'error', message: translate('trenerAI.summaryError') })
    }
    if (own !== this.summaries || signal.aborted) return
    this.set({ progress: null })
    // With `progress` null again, the screen turns to the client linked last, who may not be this
    // talk's.
    this.followLead()
  }

  private async handOver(lead: TrainerLeadContext, { zgoda, startedAt }: Talk, { card, calendarText }: TalkSummary) {
    // The calendar is analysed even when the card could not be written.
    await this.file({ lead, text: consentLine(zgoda) + card, startedAt })
    this.deps
      .onAnalyzeForCalendar(calendarText, lead.id, true, true)
      .catch((error: unknown) => console.error('Błąd automatycznej analizy kalendarza:', error))
  }

  /** What cannot be written to the client's card waits for the next try. */
  private async file(note: UnfiledNote): Promise<void> {
    // A failed write is dealt with here, so `summarize` does not take it for a failed summary and
    // write a new one.
    try {
      await this.deps.onSaveCallSummaryToLead(note.lead.id, note.text)
      forgetTalk(this.deps.uid, note)
      setAiToast({ type: 'success', message: translate('trenerAI.savedToLeadSuccess') })
    } catch (error) {
      console.error('Błąd zapisu podsumowania na karcie klienta:', error)
      setAiToast({ type: 'error', message: translate('trenerAI.savedToLeadError') })
      // This list lives in memory only. The talk's copy on the device is not forgotten, so it can
      // be summed up again after a reload.
      this.set({ unfiled: [...this.get().unfiled, note] })
    }
  }

  fileAgain = async (note: UnfiledNote): Promise<void> => {
    // Pressed twice, it must not stand on the card twice.
    if (!this.get().unfiled.includes(note)) return
    // Taken out before the write, so a second press finds nothing; if the write fails, `file` puts
    // the note back at the end.
    this.takeFromUnfiled(note)
    await this.file(note)
  }

  dropUnfiled = (note: UnfiledNote): void => {
    this.takeFromUnfiled(note)
    forgetTalk(this.deps.uid, note)
  }

  private takeFromUnfiled(note: UnfiledNote): void {
    this.set({ unfiled: this.get().unfiled.filter((other) => other !== note) })
  }
}

/** What a client says goes to a speech service, and then to a model. */
function mayListen(): boolean {
  const isAllowed = isDictationEnabled() && isAiFunctionEnabled('asystent')
  // Each refusal also tells the user, so callers just return.
  if (!isAllowed) notifyAiDisabled()
  return isAllowed
}

function withoutNotes(error: unknown) {
  console.warn('[TrenerAI] notatki klienta:', error)
  return noNotes
}

function measured(meeting: SluchaczSpotkania) {
  // Without figures the summary can still be written, so a failure here must not stop the end of a
  // meeting.
  try {
    return meeting.liczby()
  } catch (error) {
    console.error('[TrenerAI] liczby:', error)
    return null
  }
}

/** It stays with the note, and so is always Polish, as the rest of the history. */
function consentLine(zgoda: Date | null): string {
  // Talks begun by `toggleListening` carry no confirmation and get no such line.
  if (!zgoda) return ''
  const time = zgoda.toLocaleString('pl-PL', { dateStyle: 'short', timeStyle: 'short' })
  return `✅ Klient zgodził się na notatki ze spotkania (potwierdził agent ${time}). Nagranie nie było zapisywane, został tylko tekst.\n\n`
}

function startFailure(error: unknown): string {
  if (error instanceof BladSluchacza)
    return error.kod === 'BRAK_DZWIEKU'
      ? translate('sek.TrenerAI.bladBrakDzwieku')
      : translate('sek.TrenerAI.bladBrakMikrofonu')
  // Browsers give this name when the user turns down the request for the tab or the microphone.
  const isRefusal = error instanceof DOMException && error.name === 'NotAllowedError'
  return isRefusal ? translate('sek.TrenerAI.bladNieWybranoKarty') : translate('sek.TrenerAI.bladNieUdaloSieZaczac')
}
