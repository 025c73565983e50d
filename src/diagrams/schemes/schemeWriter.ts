// Keeps the one scheme that is open: its writes never overlap, and what is written is always the newest.
import type { Stored } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { drawioSavesPath } from '@/core/database/paths'
import type { DrawioSave } from '@/core/records/diagrams'
import { translate } from '@/core/texts/text'
import { longerTexts } from '@/core/limits/textLimits'
import { addDocument, db, readDocument, setDocument, updateDocument } from '@/platform/database'

export const drawioAutosaveDelayMs = 1500

export type SaveStatus = 'idle' | 'saving' | 'saved' | 'error' | 'tooLarge'

export interface SchemeStore {
  /** Gives the new scheme's id. */
  add(save: DrawioSave): Promise<string>
  change(id: string, changes: Partial<DrawioSave>): Promise<void>
  rename(id: string, name: string): Promise<void>
  find(id: string): Promise<Stored<DrawioSave> | null>
}

export function schemesOf(uid: string): SchemeStore {
  return {
    add: (save) => addDocument(db, drawioSavesPath(uid), save),
    change: (id, changes) => setDocument(db, drawioSavesPath(uid, id), changes, { merge: true }),
    // A scheme that was deleted elsewhere must not come back as a mere name.
    rename: (id, name) => updateDocument(db, drawioSavesPath(uid, id), { name }),
    find: (id) => readDocument<DrawioSave>(db, drawioSavesPath(uid, id)),
  }
}

export interface OpenedScheme {
  id: string | null
  name: string
  xml: string
  /** When the drawing was saved; none for a new one. */
  updatedAt?: number
}

interface WriterEvents {
  onStatus(status: SaveStatus): void
  /** The scheme has got its record. When another device came first, it is a new one that holds what was drawn here. */
  onStored(scheme: Readonly<OpenedScheme>, isSecond: boolean): void
  /** Another device has changed the scheme, and nothing was changed here: the editor has to show that drawing. */
  onNews(scheme: Readonly<OpenedScheme>): void
}

export class SchemeWriter {
  #scheme: OpenedScheme
  #storedName: string
  /** The newest drawing that is not written yet. */
  #pending: string | null = null
  #timer: ReturnType<typeof setTimeout> | undefined
  #writing: Promise<void> | null = null
  /** The stored version that the drawing builds on. */
  #version: number
  /** All versions that were made or shown here: none of them is news. */
  readonly #known = new Set<number>()
  /** Under this id the server keeps what was drawn here, if another device has saved first. */
  #keepAs = newId()
  #heard: Stored<DrawioSave> | null = null

  constructor(
    private readonly store: SchemeStore,
    scheme: OpenedScheme,
    private readonly events: WriterEvents,
  ) {
    this.#scheme = { ...scheme }
    this.#storedName = scheme.name
    this.#version = scheme.updatedAt ?? 0
    this.#known.add(this.#version)
  }

  /** As an editor that starts again must get it. */
  get scheme(): Readonly<OpenedScheme> {
    return this.#scheme
  }

  rename(name: string): void {
    this.#scheme.name = name
    if (this.#scheme.id) this.#writeName(this.#scheme.id)
  }

  /** The editor has changed the drawing; with `atOnce`, the person has asked for saving. */
  take(xml: string, atOnce: boolean): void {
    this.#scheme.xml = xml
    this.#pending = xml
    clearTimeout(this.#timer)
    if (atOnce) return void this.#write()
    this.events.onStatus('saving')
    this.#timer = setTimeout(() => void this.#write(), drawioAutosaveDelayMs)
  }

  /** Writes what waits, and gives whether everything is stored then. */
  async finish(): Promise<boolean> {
    clearTimeout(this.#timer)
    await this.#write()
    return this.#pending === null
  }

  /** Takes each state of the stored scheme. */
  async hear(stored: Stored<DrawioSave>): Promise<void> {
    this.#heard = stored
    const isNews = () => stored.id === this.#scheme.id && !this.#known.has(stored.updatedAt)
    const isBusy = () => this.#writing !== null || this.#pending !== null
    // After each write it is told once more.
    if (!isNews() || isBusy()) return
    const second = await this.store.find(this.#keepAs).catch(() => undefined)
    if (second === undefined || !isNews() || (!second && isBusy())) return

    const { id, name, xml, updatedAt } = second ?? stored
    this.#version = updatedAt
    this.#known.add(updatedAt)
    this.#keepAs = newId()
    this.#storedName = name
    this.#scheme = { id, name, xml: second ? this.#scheme.xml : xml }
    if (second) this.events.onStored(this.#scheme, true)
    else this.events.onNews(this.#scheme)
  }

  #title(): string {
    return this.#scheme.name.trim() || translate('diagramy.untitled')
  }

  #writeName(id: string): void {
    const name = this.#title()
    this.#storedName = name
    this.store.rename(id, name).catch((error: unknown) => console.error('[drawio] nazwa', error))
  }

  async #write(): Promise<void> {
    while (this.#writing) await this.#writing
    const xml = this.#pending
    if (xml === null) return
    if (xml.length > longerTexts.scheme) return this.events.onStatus('tooLarge')
    this.#writing = this.#store(xml)
    await this.#writing
  }

  /** What could not be written stays pending: leaving the scheme tries it once more. */
  async #store(xml: string): Promise<void> {
    this.#pending = null
    this.events.onStatus('saving')
    const updatedAt = Date.now()
    const name = this.#title()
    try {
      const { id } = this.#scheme
      this.#known.add(updatedAt)
      const over = { version: this.#version, keepAs: this.#keepAs }
      if (id) await this.store.change(id, { name, xml, updatedAt, over })
      else {
        this.#scheme.id = await this.store.add({ name, xml, updatedAt, createdAt: updatedAt })
        this.events.onStored(this.#scheme, false)
      }
      this.#version = updatedAt
      this.#storedName = name
      // Typed while the scheme had no record yet.
      if (this.#scheme.id && this.#title() !== this.#storedName) this.#writeName(this.#scheme.id)
      this.events.onStatus(this.#pending === null ? 'saved' : 'saving')
    } catch (error) {
      console.error('[drawio] zapis', error)
      this.#pending ??= xml
      this.events.onStatus('error')
    } finally {
      this.#writing = null
      if (this.#heard) void this.hear(this.#heard)
    }
  }
}
