/*
 * The catalogue from which sample policies are made. A story refers to products by key,
 * `inventPolicy` looks the key up and scales the amounts, and `iddOf` gathers the insurers named
 * here into the adviser's list. Nothing here is computed, so a changed entry shows in each policy
 * later invented from it.
 */
import type { PolicyCategoryId } from '@/core/records/policy'

export interface Product {
  /**
   * No substitute for the key: `house` and `flat` are both `property`, yet `subjectOf` describes
   * them differently. It also decides between annual and monthly payment.
   */
  category: PolicyCategoryId
  /** As the agent notes the client's wish. */
  need: string
  name: string
  /** Where the product is one of the invented insurers in the terms library. */
  insurer?: string
  scope: string
  /** The usual annual premium and sum insured. */
  premium: number
  /**
   * Scaled together with the premium by one factor from 0.6 to 1.6, so 2400 and 400000 become 1440
   * and 240000 at the least.
   */
  sum: number
  /**
   * Left out for yearly cover: `inventPolicy` then assumes 1, or 2 once the first anniversary has
   * come.
   */
  years?: number
}

/**
 * `satisfies` checks the entries but keeps their exact keys; annotating the constant as a `Record`
 * would reduce `ProductKey` to plain `string`.
 */
export const products = {
  life: {
    category: 'life',
    need: 'Ubezpieczenie na życie',
    name: 'Ochrona Życia',
    insurer: 'Zorza Życie',
    scope: 'Życie, poważne zachorowanie, pobyt w szpitalu',
    premium: 2400,
    sum: 400_000,
    years: 20,
  },
  health: {
    category: 'health',
    need: 'Prywatna opieka medyczna',
    name: 'Zdrowie Komfort',
    scope: 'Specjaliści, diagnostyka, rehabilitacja',
    premium: 1920,
    sum: 100_000,
    years: 5,
  },
  savings: {
    category: 'investment',
    need: 'Oszczędzanie na emeryturę',
    name: 'Plan Emerytalny',
    scope: 'IKZE z ochroną życia',
    premium: 4800,
    sum: 50_000,
    years: 20,
  },
  accident: {
    category: 'accident',
    need: 'NNW',
    name: 'NNW Rodzina',
    insurer: 'Modrzew Ubezpieczenia',
    scope: 'Uszczerbek, złamania, koszty leczenia',
    premium: 480,
    sum: 60_000,
  },
  motor: {
    category: 'motor',
    need: 'OC i AC',
    name: 'Pakiet OC/AC',
    scope: 'OC, AC, assistance, szyby',
    premium: 2200,
    sum: 80_000,
  },
  house: {
    category: 'property',
    need: 'Ubezpieczenie domu',
    name: 'Bezpieczny Dom',
    scope: 'Mury, wyposażenie, przepięcia, OC w życiu prywatnym',
    premium: 960,
    sum: 900_000,
  },
  flat: {
    category: 'property',
    need: 'Ubezpieczenie mieszkania',
    name: 'Moje Mieszkanie',
    scope: 'Lokal, wyposażenie, zalanie, OC',
    premium: 480,
    sum: 500_000,
  },
  travel: {
    category: 'travel',
    need: 'Polisa podróżna',
    name: 'Podróże Cały Rok',
    scope: 'Koszty leczenia, ratownictwo, bagaż',
    premium: 540,
    sum: 600_000,
  },
  liability: {
    category: 'liability',
    need: 'OC zawodowe',
    name: 'OC Zawodowe Plus',
    scope: 'Błąd w sztuce, ochrona prawna',
    premium: 720,
    sum: 250_000,
  },
  pet: {
    category: 'other',
    need: 'Ubezpieczenie psa',
    name: 'Cztery Łapy',
    scope: 'Leczenie weterynaryjne, OC właściciela',
    premium: 360,
    sum: 5000,
  },
  farm: {
    category: 'agri',
    need: 'Ubezpieczenie gospodarstwa',
    name: 'Gospodarstwo',
    scope: 'Budynki, OC rolnika, maszyny',
    premium: 3600,
    sum: 1_500_000,
  },
  business: {
    category: 'business',
    need: 'Mienie i OC firmy',
    name: 'Firma Bez Obaw',
    scope: 'Mienie, OC działalności, przestój',
    premium: 4200,
    sum: 1_000_000,
  },
  fleet: {
    category: 'transport',
    need: 'Flota i OCP',
    name: 'Flota z OCP',
    scope: 'OC i AC floty, OC przewoźnika',
    premium: 14_400,
    sum: 1_200_000,
  },
  group: {
    category: 'group',
    need: 'Ubezpieczenie grupowe',
    name: 'Grupa Plus',
    insurer: 'Bursztyn Życie',
    scope: 'Życie, szpital, urodzenie dziecka',
    premium: 7200,
    sum: 80_000,
  },
} satisfies Record<string, Product>

/**
 * Grows with the catalogue. A new key gets no subject fields from `subjectOf` until it has a case
 * there.
 */
export type ProductKey = keyof typeof products
