/*
 * Makes up a client's name and contact record from word lists, a serial number and a seeded
 * `Random`. `inventContact` settles place, birth year and person first, builds the part that both
 * kinds of client share, then branches: a story without `firms` gives a private person, one with
 * them a firm whose contact is that person. Uniqueness rests on `serial` alone, through
 * `uniqueDigits`; names and streets may repeat. Each draw advances the same `Random`, so adding,
 * dropping or reordering one changes what is invented after it.
 */
import { foldAccents } from '@/core/texts/foldText'
import type { LeadFields } from '@/core/records/lead'
import type { Random } from '../seededRandom'
import type { Story } from './story'

/**
 * The trim is needed because the multi-line lists open with a line break, which would otherwise
 * leave an empty string for `pick` to draw.
 */
const words = (text: string) => text.trim().split(/\s+/)

const firstNames = {
  woman: words(`
    Anna Maria Katarzyna Małgorzata Agnieszka Barbara Ewa Magdalena Elżbieta Joanna Aleksandra Monika Zofia Teresa
    Natalia Julia Karolina Marta Beata Dorota Halina Jadwiga Jolanta Iwona Paulina Justyna Renata Daria Sylwia Weronika`),
  man: words(`
    Piotr Krzysztof Andrzej Tomasz Paweł Jan Michał Marcin Jakub Adam Marek Łukasz Grzegorz Mateusz Wojciech Mariusz
    Dariusz Zbigniew Maciej Rafał Robert Kamil Dawid Jacek Szymon Bartosz Oskar Wiktor Bogdan Artur`),
}

const surnames = words(`
  Wiercioch Rosłoń Sobol Lisiecki Gierasz Pytel Brzostek Dudziak Okoń Tarka Kępa Zaremba Wilczek Nowak Kowalczyk
  Wiśniewski Wójcik Kamiński Lewandowski Szymański Woźniak Dąbrowski Kozłowski Jankowski Mazur Kwiatkowski Krawczyk
  Piotrowski Grabowski Pawłowski Michalski Król Wieczorek Jabłoński Wróbel Majewski Olszewski Stępień Jaworski Adamczyk
  Dudek Nowicki Pawlak Witkowski Walczak Sikora Baran Rutkowski Michalak Szewczyk Ostrowski Tomaszewski Pietrzak
  Zalewski Marciniak Jasiński Zawadzki Bąk Jakubowski Duda Włodarczyk Wilk Chmielewski Borkowski Sokołowski Szczepański
  Sawicki Kucharski Lis Maciejewski Kubiak Mazurek Wysocki Kołodziej Kaźmierczak Czarnecki Sobczak Konieczny Urbański
  Głowacki Wasilewski Sikorski Zakrzewski Krajewski Krupa Laskowski Ziółkowski Gajewski Mróz Brzeziński Szulc Szymczak
  Makowski Baranowski Przybylski Kaczmarczyk Borowski Błaszczyk Adamski Górka Chojnacki Ratajczak Stachowiak Andrzejak`)

const streets = words(`
  Lipowa Polna Leśna Słoneczna Krótka Szkolna Ogrodowa Brzozowa Łąkowa Kwiatowa Sosnowa Kościelna Akacjowa Parkowa
  Zielona Kolejowa Sportowa Dębowa Kasztanowa Spacerowa`)

/**
 * The weights add up to 20, so about half of the clients live in Poznań.
 */
const towns: [{ town: string; lat: number; lng: number }, weight: number][] = [
  [{ town: '60-812 Poznań', lat: 52.406, lng: 16.925 }, 10],
  [{ town: '62-020 Swarzędz', lat: 52.412, lng: 17.078 }, 3],
  [{ town: '62-030 Luboń', lat: 52.347, lng: 16.878 }, 2],
  [{ town: '62-002 Suchy Las', lat: 52.475, lng: 16.877 }, 2],
  [{ town: '62-035 Kórnik', lat: 52.247, lng: 17.09 }, 1],
  [{ town: '62-200 Gniezno', lat: 52.535, lng: 17.583 }, 1],
  [{ town: '64-600 Oborniki', lat: 52.648, lng: 16.814 }, 1],
]

const mobilePrefixes = words('501 505 510 533 601 602 604 608 664 691 698 725 733 787 791 883')
const legalForms = ['sp. z o.o.', 's.c.', 'sp.j.']

/**
 * Leaving out `sex` costs one extra draw, made before the surname's.
 */
export function inventName(random: Random, sex: keyof typeof firstNames = random.pick(['woman', 'man'])): string {
  const surname = random.pick(surnames)
  // Surnames that behave like adjectives take the feminine ending: Kamiński gives Kamińska and
  // Konieczny gives Konieczna, while Nowak stays as it is.
  return `${random.pick(firstNames[sex])} ${sex === 'woman' ? surname.replace(/(sk|ck|dzk|zn)[iy]$/, '$1a') : surname}`
}

/** Who the client is and how to reach him. Phone, e-mail and tax number are his alone: they are made from `serial`. */
export function inventContact(story: Story, serial: number, thisYear: number, random: Random): LeadFields {
  const { town, lat, lng } = random.weighted(towns)
  // Moves a coordinate by at most 0.025 degrees, so that clients of one town don't pile up on one
  // point: a fraction of 0.9 adds 0.02 and turns 52.406 into 52.426.
  const nearby = (degrees: number) => Number((degrees + (random.fraction() - 0.5) / 20).toFixed(5))
  const born = thisYear - random.between(...story.age)
  // Pads to the two places an ISO date needs, 7 becoming `07`. The limit of 28 for days gives a
  // real date in any month.
  const twoDigits = (max: number) => String(random.between(1, max)).padStart(2, '0')
  const person = inventName(random, story.sex)
  // Prefix and digits make nine places, which the pattern splits into threes: 501 and 411450
  // become `501 411 450`.
  const reach = {
    phone: `${random.pick(mobilePrefixes)}${uniqueDigits(serial)}`.replace(/\B(?=(\d{3})+$)/g, ' '),
    address: `ul. ${random.pick(streets)} ${random.between(1, 84)}, ${town}`,
    lat: nearby(lat),
    lng: nearby(lng),
    geocodeStatus: 'ok',
  } as const

  if (!story.firms) {
    // Replacing one space is enough, as `inventName` puts exactly one between first name and
    // surname.
    const email = `${foldAccents(person).replace(' ', '.')}${serial}@poczta.example`
    return {
      ...reach,
      clientType: 'Osoba',
      name: person,
      email,
      birthdate: `${born}-${twoDigits(12)}-${twoDigits(28)}`,
    }
  }
  // Drawn apart from the contact person's surname, so a firm seldom bears his name.
  const family = random.pick(surnames)
  const name = `${random.pick(story.firms)} ${family} ${random.pick(legalForms)}`
  const email = `biuro@${foldAccents(family)}${serial}.example`
  return {
    ...reach,
    clientType: 'Instytucja',
    name,
    companyName: name,
    contactPerson: person,
    email,
    nip: taxNumber(serial),
    birthdate: String(born),
  }
}

/** Six digits that look arbitrary and differ for a million serials, because the factor shares no divisor with 10. */
function uniqueDigits(serial: number): string {
  // Serial 1 gives 293003 + 118447 = 411450. The padding matters: the phone's grouping and the tax
  // number's weights both count on six places.
  return String((serial * 293_003 + 118_447) % 1_000_000).padStart(6, '0')
}

function taxNumber(serial: number): string {
  const weights = [6, 5, 7, 2, 3, 4, 5, 6, 7]
  // The weighted sum modulo 11. For `777411450` the sum is 191, which leaves 4.
  const checkDigit = (digits: string) => weights.reduce((sum, weight, place) => sum + weight * +digits[place], 0) % 11
  // No number may have the check digit 10; the next tax office's prefix then gives one that does not.
  const [first, second] = ['777', '778'].map((taxOffice) => taxOffice + uniqueDigits(serial))
  // The second prefix can't fail as well: its last digit is one higher and weighs 7, so a
  // remainder of 10 becomes 17 modulo 11, which is 6. Serial 1 keeps the first prefix and yields
  // `7774114504`.
  const digits = checkDigit(first) === 10 ? second : first
  return `${digits}${checkDigit(digits)}`
}
