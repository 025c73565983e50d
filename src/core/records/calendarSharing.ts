// What the sync window and the server say to each other about a person's calendar outside KELVO.

/** "skrot" sends only the time and the kind of an item. */
export type DetailLevel = 'skrot' | 'pelne'

export interface FeedState {
  link?: string | null
  szczegoly?: DetailLevel
  ostatniOdczyt?: string | null
}

export type PushStatus = 'aktywne' | 'kalendarz_usuniety' | 'zgoda_cofnieta'

export interface PushState {
  skonfigurowane?: boolean
  polaczone?: boolean
  status?: PushStatus
  googleEmail?: string
  ostatniaSynchronizacja?: string | null
  szczegoly?: DetailLevel
}
