import { expect, test } from 'vitest'
import type { LeadFields, LoadedLead } from '@/core/records/lead'
import { seededRandom } from '@server/demo/seededRandom'
import { readList, sheetOf } from '../../../tests/support/readList'

const book = (leads: readonly LeadFields[]) =>
  leads.map(({ name, phone, needs, amount, policies = [] }) =>
    [
      name,
      phone,
      needs,
      policies.length === 0 && amount,
      ...policies.map(({ number, insurer, startDate }) => number || `${insurer} ${startDate}`),
    ]
      .filter(Boolean)
      .join(', '),
  )

test.each([
  {
    who: 'an umlaut in a list in capitals, and Michael is no Michał',
    known: `
      Klient        | Telefon
      Hans Müller   | 600100200
      Eva Weiß      |
      Michael Nowak | 600100201`,
    list: `
      Klient       | Telefon
      MUELLER HANS | 600100200
      WEISS EVA    |
      NOWAK MICHAŁ | 600100201`,
    then: ['Hans Müller, 600100200', 'Eva Weiß', 'Michael Nowak, 600100201', 'NOWAK MICHAŁ, 600100201'],
    told: [],
  },
  {
    who: 'Ukrainian names, spelt as in passports and with any apostrophe',
    known: `
      Klient           | Telefon
      Гнатюк Сергій    | 600100200
      Дем’яненко Ольга | 600100201`,
    list: `
      Klient           | Telefon
      HNATIUK SERHII   | 600100200
      Дем'яненко Ольга | 600100201
      Olha Demianenko  | 600100201`,
    then: ['Гнатюк Сергій, 600100200', 'Дем’яненко Ольга, 600100201'],
    told: [],
  },
  {
    who: 'a name that was mended on the card',
    known: `
      Klient     | Nr polisy
      Lis Hubert | U/100001`,
    list: `
      Klient     | Nr polisy
      Lsi Hubert | U/100001`,
    then: ['Lis Hubert, U/100001'],
    told: [],
  },
  {
    who: 'a woman who has married',
    known: `
      Klient    | Nr polisy | Od
      Ewa Nowak | A/100001  | 2025-03-01`,
    list: `
      Klient  | Nr polisy | Od
      Ewa Lis | A/100001  | 2026-03-01`,
    then: ['Ewa Nowak, A/100001, A/100001'],
    told: ['2 by otherName'],
  },
  {
    who: 'a company under its new name',
    known: `
      Klient | NIP        | Nr polisy
      Alfa   | 5260001246 | F/100001`,
    list: `
      Klient   | NIP        | Nr polisy
      Omega SA | 5260001246 | F/100002`,
    then: ['Alfa, F/100001, F/100002'],
    told: ['2 by otherName'],
  },
  {
    who: 'a row with his own id, another name and another phone',
    known: `
      Klient | Telefon
      Lsi    | 600100200`,
    list: `
      ID Systemowe | Klient | Telefon
      card 1       | Lis    | 600100201`,
    then: ['Lsi, 600100200'],
    told: [],
  },
  {
    who: 'that an export with the insurers beside the clients brings no policy',
    known: `
      Klient  | Nr polisy | TU
      Ewa Kos | A/100001  | PZU
      Ewa Kos | B/100001  | Warta
      Jan Lis |           |`,
    list: `
      ID Systemowe | Klient  | TU
      card 1       | Ewa Kos | PZU, Warta
      card 2       | Jan Lis | PZU`,
    then: ['Ewa Kos, A/100001, B/100001', 'Jan Lis, PZU '],
    told: [],
  },
  {
    who: 'a row that was copied down for somebody new',
    known: `
      Klient | Telefon
      Kos    | 600100200`,
    list: `
      ID Systemowe | Klient   | Telefon
      card 1       | Kos      | 600100200
      card 1       | Adam Lis | 600100200`,
    then: ['Kos, 600100200', 'Adam Lis, 600100200'],
    told: [],
  },
  {
    who: 'policies without any contact',
    known: `
      Klient  | Nr polisy
      Bąk Ola | P/100001
      Bąk Ola | P/100002`,
    list: `
      Klient  | Nr polisy
      Bąk Ola | P/100003`,
    then: ['Bąk Ola, P/100001, P/100002, P/100003'],
    told: ['2 by nameAlone'],
  },
  {
    who: 'a namesake in another town',
    known: `
      Klient     | Miasto
      Łukasz Dąb | Wrocław`,
    list: `
      Klient     | Miasto | Nr polisy
      Łukasz Dąb | Opole  | P/100001`,
    then: ['Łukasz Dąb', 'Łukasz Dąb, P/100001'],
    told: ['2 is a namesake'],
  },
  {
    who: 'an address written in another way',
    known: `
      Klient      | Telefon   | Adres
      Anna Wójcik | 600100200 | ul. Długa 5 m. 2, 45-001 Opole`,
    list: `
      Klient      | Telefon   | Adres              | Nr polisy
      Anna Wójcik | 600100201 | Opole, Długa 5/2   | P/100001`,
    then: ['Anna Wójcik, 600100200, P/100001'],
    told: [],
  },
  {
    who: 'a policy that could be of either of two',
    known: `
      Klient  | Telefon
      Jan Kos | 600100201
      Jan Kos | 600100202`,
    list: `
      Klient  | Nr polisy
      Jan Kos | A/100008`,
    then: ['Jan Kos, 600100201', 'Jan Kos, 600100202', 'Jan Kos, A/100008'],
    told: ['2 is a namesake'],
  },
  {
    who: 'a renewal of the car policy of one of two',
    known: `
      Klient  | Telefon   | Nr polisy | TU  | Produkt | Od
      Jan Kos | 600100201 | B/100001  | PZU | Dom     | 2025-03-01
      Jan Kos | 600100202 | B/100002  | PZU | OC      | 2025-03-01`,
    list: `
      Klient  | Nr polisy | TU  | Produkt | Od
      Jan Kos | A/100008  | PZU | OC      | 2026-03-01`,
    then: ['Jan Kos, 600100201, B/100001', 'Jan Kos, 600100202, B/100002, A/100008'],
    told: ['2 by nameAlone'],
  },
  {
    who: 'two phones, of which either could be his',
    known: `
      Klient
      Jan Kos`,
    list: `
      Klient  | Telefon
      Jan Kos | 600100201
      Jan Kos | 600100202`,
    then: ['Jan Kos', 'Jan Kos, 600100201', 'Jan Kos, 600100202'],
    told: ['2 is a namesake', '3 is a namesake'],
  },
  {
    who: 'fathers by a policy, a phone, a renewal and a sale, though sons of one name and home stand before them',
    known: `
      Klient   | Telefon   | Adres       | Nr polisy | TU  | Produkt | Od
      Jan Kos  | 600100200 | Opole, Ul 5 | A/100001  |     |         |
      Adam Lis | 600100201 | Opole, Ul 6 |           |     |         |
      Igor Bąk | 600100203 | Opole, Ul 7 | C/100001  | PZU | OC      | 2025-03-01
      Emil Żuk | 600100204 | Opole, Ul 8 | W toku    | PZU |         | 2026-03-01`,
    list: `
      Klient   | Telefon   | Adres       | PESEL       | Nr polisy | TU  | Produkt | Od
      Jan Kos  | 600100200 | Opole, Ul 5 | 98051512337 | A/100002  |     |         |
      Jan Kos  | 600100200 | Opole, Ul 5 | 61020312345 | A/100001  |     |         |
      Adam Lis | 600100202 | Opole, Ul 6 | 98051512337 | B/100002  |     |         |
      Adam Lis | 600100201 | Opole, Ul 6 | 61020312345 | B/100001  |     |         |
      Igor Bąk | 600100203 | Opole, Ul 7 | 98051512337 | C/100002  | PZU | OC      | 2026-05-01
      Igor Bąk | 600100203 | Opole, Ul 7 | 61020312345 | C/100003  | PZU | OC      | 2026-03-01
      Emil Żuk | 600100204 | Opole, Ul 8 | 98051512337 | D/100002  | PZU | OC      | 2026-05-01
      Emil Żuk | 600100204 | Opole, Ul 8 | 61020312345 | D/100001  | PZU | OC      | 2026-03-01`,
    then: [
      'Jan Kos, 600100200, A/100001',
      'Adam Lis, 600100201, B/100001',
      'Igor Bąk, 600100203, C/100001, C/100003',
      'Emil Żuk, 600100204, D/100001',
      'Jan Kos, 600100200, A/100002',
      'Adam Lis, 600100202, B/100002',
      'Igor Bąk, 600100203, C/100002',
      'Emil Żuk, 600100204, D/100002',
    ],
    told: ['2 is a namesake', '4 is a namesake', '6 is a namesake', '8 is a namesake'],
  },
  {
    who: "a group's policy",
    known: `
      Klient | Nr polisy
      Kos    | GR/100007
      Lis    | GR/100007`,
    list: `
      Klient    | Nr polisy
      Kos       | GR/100007
      Lis       | GR/100007
      Adam Nowy | GR/100007`,
    then: ['Kos, GR/100007', 'Lis, GR/100007', 'Adam Nowy, GR/100007'],
    told: [],
  },
  {
    who: "a group's policy of which only new members are named",
    known: `
      Klient | Nr polisy
      Kos    | GR/100007
      Lis    | GR/100007`,
    list: `
      Klient    | Nr polisy
      Adam Nowy | GR/100007`,
    then: ['Kos, GR/100007', 'Lis, GR/100007', 'Adam Nowy, GR/100007'],
    told: [],
  },
  {
    who: 'phones that stand in one of his rows alone, or in two columns',
    known: `
      Klient | Telefon
      Kos    | 600100200`,
    list: `
      Klient | Telefon         | Tel. 2       | Nr polisy
      Lis    | 600100201       |              | U/100001
      Lis    | 600100201       | 600100202    | U/100002
      Sowa   | +48 22 123 45 67 | 22 123 45 67 |`,
    then: ['Kos, 600100200', 'Lis, 600100201, 600100202, U/100001, U/100002', 'Sowa, +48221234567'],
    told: [],
  },
  {
    who: 'what somebody asks for in several rows, one of them beside his policy',
    known: `
      Klient | Telefon
      Kos    | 600100200`,
    list: `
      Klient | Telefon   | Produkt | Nr polisy
      Lis    | 600100201 | OC      | U/100001
      Lis    | 600100201 | Życie   |
      Lis    | 600100201 | Dom     |`,
    then: ['Kos, 600100200', 'Lis, 600100201, Życie\nDom, U/100001'],
    told: [],
  },
  {
    who: 'a couple',
    known: `
      Klient  | Nr polisy
      Jan Kos | A/100001`,
    list: `
      Klient   | Nr polisy
      Jan Kos  | A/100001
      Anna Kos | A/100001`,
    then: ['Jan Kos, A/100001', 'Anna Kos, A/100001'],
    told: [],
  },
  {
    who: "a wife who is named with her husband's life policy, by its running year",
    known: `
      Klient  | Telefon   | Nr polisy | Produkt | Od
      Jan Kos | 600100201 | A/100001  | Życie   | 2021-03-01
      Ewa Kos | 600100202 | A/100002  | Życie   | 2022-03-01`,
    list: `
      Klient  | Telefon   | Nr polisy | Produkt | Od
      Ewa Kos | 600100202 | A/100001  | Życie   | 2026-03-01`,
    then: ['Jan Kos, 600100201, A/100001', 'Ewa Kos, 600100202, A/100002'],
    told: [],
  },
  {
    who: 'who has bought the car',
    known: `
      Klient  | Telefon   | Nr polisy
      Jan Kos | 600100201 | A/100001`,
    list: `
      Klient      | Telefon   | Nr polisy | Składka
      Piotr Zięba | 600100202 | A/100001  | 900`,
    then: ['Jan Kos, 600100201, A/100001', 'Piotr Zięba, 600100202'],
    told: ['2 is of another'],
  },
  {
    who: "a typo and a buyer in an insurer's own list, which doesn't name him",
    known: `
      Klient     | Telefon   | Nr polisy | TU
      Lis Hubert | 600100201 | U/100001  | Warta
      Jan Kos    | 600100202 | U/100002  | Warta`,
    list: `
      Klient      | Telefon   | Nr polisy
      Lsi Hubert  | 600100201 | U/100001
      Piotr Zięba | 600100203 | U/100002`,
    then: ['Lis Hubert, 600100201, U/100001', 'Jan Kos, 600100202, U/100002', 'Piotr Zięba, 600100203'],
    told: ['3 is of another'],
  },
  {
    who: "another insurer's policy of the same number",
    known: `
      Klient | Nr polisy | TU
      Kos    | 1001      | PZU`,
    list: `
      Klient | Nr polisy | TU
      Zięba  | 1001      | Warta`,
    then: ['Kos, 1001', 'Zięba, 1001'],
    told: [],
  },
  {
    who: 'a club by what it has insured, though its chairman is another one now, and no school of another town',
    known: `
      Klient       | Telefon   | Adres | Nr polisy | TU  | Produkt | Od
      Klub Orkan   | 600100201 |       | K/100001  | PZU | NNW     | 2025-09-01
      Szkoła nr 3  | 600100202 | Opole | S/100001  | PZU | NNW     | 2025-09-01`,
    list: `
      Klient       | Telefon   | Adres | Nr polisy | TU  | Produkt | Od
      KLUB ORKAN   | 600100203 |       | K/100002  | PZU | NNW     | 2026-09-01
      SZKOŁA NR 3  | 600100204 | Łódź  | S/100002  | PZU | NNW     | 2026-09-01`,
    then: [
      'Klub Orkan, 600100201, K/100001, K/100002',
      'Szkoła nr 3, 600100202, S/100001',
      'SZKOŁA NR 3, 600100204, S/100002',
    ],
    told: ['2 by nameAlone', '3 is a namesake'],
  },
  {
    who: 'two schools of one name, insured on one day, each by its own phone',
    known: `
      Klient      | Telefon   | Nr polisy | TU  | Produkt | Od
      Szkoła nr 3 | 600100202 | S/100001  | PZU | NNW     | 2025-09-01
      Szkoła nr 3 | 600100203 | S/100002  | PZU | NNW     | 2025-09-01`,
    list: `
      Klient      | Telefon   | Nr polisy | TU  | Produkt | Od
      Szkoła nr 3 | 600100202 | S/100003  | PZU | NNW     | 2026-09-01
      Szkoła nr 3 | 600100204 | S/100004  | PZU | NNW     | 2026-09-01`,
    then: ['Szkoła nr 3, 600100202, S/100001, S/100003', 'Szkoła nr 3, 600100203, S/100002, S/100004'],
    told: ['3 by nameAlone'],
  },
  {
    who: "what a man's firm has, under his own name",
    known: `
      Klient            | Telefon   | NIP        | Nr polisy | TU  | Produkt | Od
      Jan Kos           | 600100201 |            | D/100001  | PZU | Dom     | 2025-03-01
      Transport Jan Kos | 600100201 | 5260001246 | V/100001  | PZU | OC      | 2025-03-01`,
    list: `
      Klient  | Telefon   | NIP        | Nr polisy | TU    | Produkt | Od
      KOS JAN | 600100201 |            | D/100002  | PZU   | Dom     | 2026-03-01
      KOS JAN | 600100201 |            | V/100002  | PZU   | OC      | 2026-03-01
      KOS JAN |           | 5260001246 | V/100003  | Warta | Cargo   | 2026-05-01
      KOS JAN | 600100201 |            | T/100001  | PZU   | Podróż  | 2026-05-01`,
    then: [
      'Jan Kos, 600100201, D/100001, D/100002, T/100001',
      'Transport Jan Kos, 600100201, V/100001, V/100002, V/100003',
    ],
    told: ['3 by otherName', '4 by otherName'],
  },
  {
    who: "what a man's second firm has, and his own car, insured on the day of the first firm's truck",
    known: `
      Klient            | Telefon   | NIP        | Nr polisy | TU  | Produkt | Od
      Jan Kos           | 600100201 |            | D/100001  | PZU | Dom     | 2025-03-01
      Transport Jan Kos | 600100201 | 5260001246 | V/100001  | PZU | OC      | 2026-03-01
      Transport Jan Kos | 600100201 | 5260001246 | V/100002  | PZU | Lokal   | 2025-04-01
      Sklep Jan Kos     | 600100201 | 5270103391 | W/100001  | PZU | Lokal   | 2025-06-01`,
    list: `
      Klient  | Telefon   | NIP        | Nr polisy | TU  | Produkt | Od
      KOS JAN | 600100201 |            | C/100001  | PZU | OC      | 2026-03-01
      KOS JAN | 600100201 | 5270103391 | W/100002  | PZU | Lokal   | 2026-04-01`,
    then: [
      'Jan Kos, 600100201, D/100001, C/100001',
      'Transport Jan Kos, 600100201, V/100001, V/100002',
      'Sklep Jan Kos, 600100201, W/100001, W/100002',
    ],
    told: ['3 by otherName'],
  },
  {
    who: 'a policy without a number, beside a new phone',
    known: `
      Klient  | Telefon   | TU  | Produkt | Od         | Składka
      Ewa Kos | 600100201 | PZU | OC      | 2026-03-01 | 500`,
    list: `
      Klient  | Telefon   | TU  | Produkt | Od         | Składka
      Ewa Kos | 600100202 | PZU | OC      | 2026-03-01 | 500`,
    then: ['Ewa Kos, 600100201, PZU 2026-03-01'],
    told: [],
  },
])('a list knows $who, and so does its second reading', async ({ known, list, then, told }) => {
  const before = await readList([], sheetOf(known))
  const after = await readList(before.leads, sheetOf(list))
  expect(book(after.leads)).toEqual(then)
  expect(after.told).toEqual(told)
  const again = await readList(after.leads, sheetOf(list))
  expect(again.leads).toEqual(after.leads)
})

test('five monthly lists of an office that changes double hardly a policy, and give nobody that of a stranger', async () => {
  const { between, chance, pick } = seededRandom('office')
  const first = ['Jan', 'Adam', 'Piotr', 'Ewa', 'Anna', 'Maria', 'Ola', 'Igor']
  const last = ['Kos', 'Lis', 'Sowa', 'Zięba', 'Wrona', 'Sikora', 'Nowak', 'Wójcik', 'Mazur', 'Duda', 'Baran', 'Dąbek']
  const newPhone = () => `6${between(10_000_000, 99_999_999)}`
  const newHome = () => [pick(['Długa', 'Leśna', 'Polna']), between(1, 99), between(1, 30)]
  const twoSwapped = (name: string) => name.replace(/(.)(.)$/, '$2$1')
  const people = Array.from({ length: 300 }, (_, n) => ({
    ...{ first: pick(first), last: pick(last), phone: newPhone(), home: newHome(), isMistyped: chance(0.02) },
    born: `${between(1940, 2005)}-0${between(1, 9)}-1${n % 10}`,
  }))
  type Cover = { of: (typeof people)[number]; cells: string[]; month: number }
  const covers: Cover[] = []
  /** Each has a premium of its own, by which it is known again. */
  const cover = (of: Cover['of'], month: number, old?: Cover) => {
    const premium = String(500 + covers.length)
    const [oldNumber, insurer, product] = old?.cells ?? ['', pick(['PZU', 'Warta', 'Allianz']), pick(['OC', 'Dom'])]
    const number = chance(0.04) ? '' : oldNumber && chance(0.5) ? oldNumber : `P/100${premium}`
    const start = old
      ? old.cells[3].replace('2025', '2026')
      : `2025-${String(month).padStart(2, '0')}-${between(10, 28)}`
    covers.push({ of, cells: [number, insurer, product, start, premium], month: old ? month : month - 12 })
  }
  for (const person of people) for (let n = between(1, 3); n > 0; n--) cover(person, between(1, 12))

  let leads: LoadedLead[] = []
  for (let month = 1; month <= 5; month++) {
    for (const old of covers.filter(({ month: begun }) => begun === month - 12))
      if (chance(0.9)) cover(old.of, month, old)
    const list = covers.map(({ of, cells: [number, insurer, ...cells] }) => {
      const name = [of.first, of.isMistyped ? twoSwapped(of.last) : of.last]
      const [street, house, flat] = of.home
      const home =
        insurer === 'PZU' ? `ul. ${street} ${house} m. ${flat}, 45-001 Opole` : `Opole, ${street} ${house}/${flat}`
      return [
        insurer === 'PZU' ? name.reverse().join(' ') : name.join(' '),
        of.phone,
        of.born,
        home,
        number,
        insurer,
        ...cells,
      ]
    })
    const headings = ['Klient', 'Telefon', 'Ur.', 'Adres', 'Nr polisy', 'TU', 'Produkt', 'Od', 'Składka']
    leads = (await readList(leads, [headings, ...list])).leads
    expect((await readList(leads, [headings, ...list])).leads).toEqual(leads)

    for (const person of people) {
      if (chance(0.02)) person.phone = newPhone()
      if (chance(0.01)) person.home = newHome()
      if (chance(0.01)) person.last = pick(last)
      person.isMistyped = person.isMistyped ? chance(0.5) : chance(0.01)
    }
  }
  const holderOf = new Map(covers.map(({ of, cells }) => [cells.at(-1), of]))
  const premiums = leads.map(({ policies = [] }) => policies.map(({ premium }) => String(premium)))
  const ofSeveral = premiums.filter((some) => new Set(some.map((premium) => holderOf.get(premium))).size > 1)
  expect(ofSeveral).toEqual([])
  expect(new Set(premiums.flat()).size).toBe(covers.length)
  expect(premiums.flat().length).toBeLessThan(covers.length * 1.02)
})
