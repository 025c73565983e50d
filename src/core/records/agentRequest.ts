/** A manager asks the structure's director for an agent's account. */
export interface WniosekAgenta {
  id: string
  imie: string
  nazwisko: string
  email: string
  telefon: string
  orgId: string
  /** Who asked, as text to show. */
  zglosil: string
  kiedy: string
  zRekrutacji: boolean
  stan: 'oczekuje' | 'zatwierdzony' | 'odrzucony'
  decyzja?: { kiedy: string; powod: string }
  /** The mail with the link for his password. */
  zaproszenie?: { stan: StanZaproszenia; kiedy: string }
}

/** "niepewne" when the line broke while it was handed over. */
export type StanZaproszenia = 'wyslane' | 'blad' | 'niepewne'
