import type { LicenceContent, TalkContent } from './teamRecords'

/** What was typed on a person's card and not yet saved. It outlives a look at another tab. */
export interface CardDrafts {
  rozmowa: TalkContent | null
  /** With the summary that it answers: meanwhile the next week's may come. */
  odpowiedz: { id: string; tekst: string } | null
  pochwala: string
  uprawnienia: LicenceContent | null
  notatka: string | null
}

export const noDrafts: CardDrafts = { rozmowa: null, odpowiedz: null, pochwala: '', uprawnienia: null, notatka: null }

export function holdsDraft({ pochwala, ...others }: CardDrafts): boolean {
  return pochwala.trim() !== '' || Object.values(others).some((draft) => draft !== null)
}
