import { expect, test } from 'vitest'
import type { LeadFields } from '../records/lead'
import { clientsNamedWithIllness, personalDataFilter, saidWords } from './personalData'

const client: LeadFields = {
  name: 'Marek Kowalski',
  companyName: 'Studio "Kreska"',
  nip: '6770065406',
  lifeProfile: { facts: [{ id: 'f', type: 'spouse', group: 'family', label: 'Żona', data: { name: 'Anna' } }] },
  activePolicy: { members: [{ name: 'Zosia Nowak' }] },
}

test.each([
  ['PESEL 85010112345 i 90010112345', 'PESEL [[PESEL_1]] i [[PESEL_2]]'],
  ['tel. 507 919 331, +48 507-919-331, 12 345 67 89', 'tel. [[TELEFON_1]], [[TELEFON_2]], [[TELEFON_3]]'],
  ['dzwonić 601.118.447, 601-11-84-47, 601 11 84 47', 'dzwonić [[TELEFON_1]], [[TELEFON_2]], [[TELEFON_3]]'],
  ['601 118 447 602 300 400', '[[TELEFON_1]] [[TELEFON_2]]'],
  ['PESEL 62 03 04 12345', 'PESEL [[PESEL_1]]'],
  ['PESEL 62-03-04-12345, pesel to 620 304 123 45', 'PESEL [[PESEL_1]], pesel to [[PESEL_2]]'],
  ['jego numer to 60 11 18 447', 'jego numer to [[TELEFON_1]]'],
  ['PESEL 620304 12345, tel601118447', 'PESEL [[PESEL_1]], tel[[TELEFON_1]]'],
  ['pisać na jan.sobol@poczta.example', 'pisać na [[EMAIL_1]]'],
  ['konto 12 1020 1111 0000 1234 5678 9012', 'konto [[KONTO_1]]'],
  ['Pan Marek i Marka Kowalskiego żona', 'Pan [[OSOBA_1_2]] i [[OSOBA_1_3]] żona'],
  ['Marek Kowalski ze Studio "Kreska", NIP 6770065406', '[[OSOBA_1]] ze [[FIRMA_1]], NIP [[NIP_1]]'],
  ['spotkanie z Anną', 'spotkanie z [[OSOBA_2_2]]'],
  ['ubezpieczona: Zosia Nowak', 'ubezpieczona: [[OSOBA_3]]'],
])('of "%s" the model reads "%s"', (text, hidden) => {
  const { hide, restore } = personalDataFilter([client])
  const sent = hide(text)
  expect(sent.split('\n\n')[0]).toBe(hidden)
  expect(restore(sent, false)).toContain(text)
})

test.each([
  'sumy 250 000 150 000 zł i 250 000 150 500 zł, razem 100 200 300 zł albo 250.000.150 zł',
  'od 12.05.2026 14.30 do 26-05-04 15000, składki 150000 25000',
  'raty 120 130 140 złotych, telefon 12.03.2027 9:30, numer 2027-03-12 9',
  'Suma 1 200 000 zł, składka 289,50 zł od 2027-01-05 o 10:00',
  '{"id":"3f2504e0-4f89-11d3-9a0c-0305e82c3301","date":"2027-01-05"}',
])('"%s" identifies nobody', (text) => {
  expect(personalDataFilter([client]).hide(text)).toBe(text)
})

test('a surname that is a word of the language too is hidden where it is a name', () => {
  const { hide } = personalDataFilter([{ name: 'Anna Marzec' }, { name: 'Jan Piątek' }])
  const sent = hide('Do pani Marzec 9 marca, w piątek 13, u Piątka')
  expect(sent.split('\n\n')[0]).toBe('Do pani [[OSOBA_1_2]] 9 marca, w piątek 13, u [[OSOBA_2_2]]')
})

test('names in other alphabets are hidden too', () => {
  const { hide } = personalDataFilter([{ name: 'Ελένη Παπαδοπούλου' }, { name: 'Мария Петрова' }])
  expect(hide('Κα Παπαδοπούλου, Мария Петрова').split('\n\n')[0]).toBe('Κα [[OSOBA_1_2]], [[OSOBA_2]]')
})

test('first name and surname are one person, also where others share one of them', () => {
  const { hide } = personalDataFilter(['Jan Maj', 'Anna Sobol', 'Jan Sobol'].map((name) => ({ name })))
  expect(hide('Jana Sobola i Anny Sobol, Jana').split('\n\n')[0]).toBe('[[OSOBA_3_2]] i [[OSOBA_2_2]], [[OSOBA_1_2]]')
})

test('a value goes back into JSON without ending its string, and a token that the model made up stays', () => {
  const { hide, restore } = personalDataFilter([client])
  hide('Studio "Kreska"')
  expect(JSON.parse(restore('{"a":"[[FIRMA_1]], [[PESEL_9]]"}', true))).toEqual({ a: 'Studio "Kreska", [[PESEL_9]]' })
})

test('in a document only a whole name is surely the client', () => {
  const { hide } = personalDataFilter([{ name: 'Ewelina Maj', companyName: 'Dom' }], { wholeNamesOnly: true })
  const sent = hide('MAJ EWELINA, ochrona: maj 2026, Maj, Dom i mieszkanie')
  expect(sent.split('\n\n')[0]).toBe('[[OSOBA_1_2]], ochrona: maj 2026, Maj, Dom i mieszkanie')
})

test('a new client whose name is an illness is read by his name', () => {
  const sent = personalDataFilter([]).hide(saidWords('Dodaj klienta Jana Guza, jego żona ma guza'))
  expect(sent).toContain('Jana Guza, jego żona ma [[DANE_1]]')
})

test('what was said of an illness is hidden word by word, the rest of the prompt is not, and all of it returns', () => {
  const said = 'Marek Kowalski po zawale\ni z nadciśnieniem, u pana Raka zawał'
  const { hide, restore } = personalDataFilter([client])
  const sent = hide(`Choroby wpisz w "content". NOTATKA: "${saidWords(said)}"`)
  expect(sent.split('\n\n')[0]).toBe(
    'Choroby wpisz w "content". NOTATKA: "[[OSOBA_1]] po [[DANE_4]]\ni z [[DANE_1]], u pana [[DANE_2]] [[DANE_3]]"',
  )
  const answer = '{"content":"u pana [[DANE_2]]: [[DANE_3]], [[OSOBA_1]] po [[DANE_4]]"}'
  expect(JSON.parse(restore(answer, true))).toEqual({ content: 'u pana Raka: zawał, Marek Kowalski po zawale' })
  expect(hide(saidWords('zdiagnozowano astmę'))).toMatch(/^\[\[DANE_\d\]\] \[\[DANE_\d\]\]\n/)
  expect(hide(`"${saidWords('Kawa o 15')}"`)).toBe('"Kawa o 15"')
})

test('a client called like an illness is a person', () => {
  const { hide } = personalDataFilter([{ name: 'Krystyna Rak' }])
  const sent = hide(saidWords('Zadzwoń do Krystyny Rak, jej mąż ma raka'))
  expect(sent.split('\n\n')[0]).toBe('Zadzwoń do [[OSOBA_1_2]], jej mąż ma [[DANE_1]]')
})

test('names leave with an appointment, but not with an illness', () => {
  const clients = [client, { name: 'Ewa Lis' }]
  expect(clientsNamedWithIllness('Umów Marka Kowalskiego na jutro', clients)).toEqual([])
  expect(clientsNamedWithIllness('Zapisz, że u Kowalskiego była operacja', clients)).toEqual([client])
})
