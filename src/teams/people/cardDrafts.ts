import type { FormDraft } from '@/core/merging/mergeForm'
import type { LicenceContent, NoteContent, TalkDraft } from './teamRecords'

/** What was typed on a person's card and not yet saved. It outlives a look at another tab. */
export interface CardDrafts {
  rozmowa: TalkDraft | null
  /** With the summary that it answers: meanwhile the next week's may come. */
  odpowiedz: ({ id: string } & FormDraft<NoteContent>) | null
  pochwala: string
  uprawnienia: FormDraft<LicenceContent> | null
  notatka: FormDraft<NoteContent> | null
}

export const noDrafts: CardDrafts = { rozmowa: null, odpowiedz: null, pochwala: '', uprawnienia: null, notatka: null }
