// Keeps the one scheme that is open: its writes never overlap, and what is written is always the newest.
import { drawioSavesPath } from '@/core/paths'
import type { DrawioSave } from '@/core/records/diagrams'
import { translate } from '@/core/text'
import { longerTexts } from '@/core/textLimits'
import { addDocument, db, setDocument, updateDocument } from '@/platform/database'

export const drawioAutosaveDelayMs = 1500

export type SaveStatus = 'idle' | 'saving' | 'saved' | 'error' | 'tooLarge'

export interface SchemeStore {
  /** Gives the new scheme's id. */
  add(save: DrawioSave): Promise<string>
  change(id: string, changes: Partial<DrawioSave>): Promise<void>
  rename(id: string, name: string): Promise<void>
}

export function schemesOf(uid: string): SchemeStore {
  return {
    add: (save) => addDocument(db, drawioSavesPath(uid), save),
    change: (id, changes) => setDocument(db, drawioSavesPath(uid, id), changes, { merge: true }),
    // A scheme that was deleted elsewhere must not come back as a mere name.
    rename: (id, name) => updateDocument(db, drawioSavesPath(uid, id), { name }),
  }
}

export interface OpenedScheme {
  id: string | null
  name: string
  xml: string
}

export class SchemeWriter {
  #scheme: OpenedScheme
  #storedName: string
  /** The newest drawing that is not written yet. */
  #pending: string | null = null
  #timer: ReturnType<typeof setTimeout> | undefined
  #writing: Promise<void> | null = null

  constructor(
    private readonly store: SchemeStore,
    scheme: OpenedScheme,
    private readonly onStatus: (status: SaveStatus) => void,
  ) {
    this.#scheme = { ...scheme }
    this.#storedName = scheme.name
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
    this.onStatus('saving')
    this.#timer = setTimeout(() => void this.#write(), drawioAutosaveDelayMs)
  }

  /** Writes what waits, and gives whether everything is stored then. */
  async finish(): Promise<boolean> {
    clearTimeout(this.#timer)
    await this.#write()
    return this.#pending === null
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
    if (xml.length > longerTexts.scheme) return this.onStatus('tooLarge')
    this.#writing = this.#store(xml)
    await this.#writing
  }

  /** What could not be written stays pending: leaving the scheme tries it once more. */
  async #store(xml: string): Promise<void> {
    this.#pending = null
    this.onStatus('saving')
    const updatedAt = Date.now()
    const name = this.#title()
    try {
      const { id } = this.#scheme
      if (id) await this.store.change(id, { name, xml, updatedAt })
      else this.#scheme.id = await this.store.add({ name, xml, updatedAt, createdAt: updatedAt })
      this.#storedName = name
      // Typed while the scheme had no record yet.
      if (this.#scheme.id && this.#title() !== this.#storedName) this.#writeName(this.#scheme.id)
      this.onStatus(this.#pending === null ? 'saved' : 'saving')
    } catch (error) {
      console.error('[drawio] zapis', error)
      this.#pending ??= xml
      this.onStatus('error')
    } finally {
      this.#writing = null
    }
  }
}
