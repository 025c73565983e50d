/** A company as the business register knows it. */
export interface Company {
  nazwa: string
  ulica: string
  nrDomu: string
  kodPocztowy: string
  miasto: string
  dataRozpoczeciaDzialalnosci?: string
  pkd?: string
  telefon?: string
  email?: string
  /** What a model found on the web, where there is no register to ask. */
  adres?: string
  www?: string
  opisAI?: string
}

export const businessCardFields = [
  'name',
  'company',
  'phone',
  'email',
  'address',
  'nip',
  'position',
  'website',
  'phone2',
] as const

/** What was read from the photo of a business card. What it does not show is empty. */
export interface BusinessCard extends Record<(typeof businessCardFields)[number], string> {
  isCard: boolean
  clientType: 'Osoba' | 'Instytucja'
}
