import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import { clientOf, emptyContactForm, formOfNext, withDictated } from './contactForm'

const leads = [
  { id: 'p', name: 'Elżbieta Pytel', phone: '600 100 200' },
  { id: 'm', name: 'Jakub Majewski', phone: '600 300 400' },
] as Lead[]

test('the client named last is the one who called, unless somebody else was typed in', () => {
  const hear = (form: typeof emptyContactForm, phrase: string) => withDictated(form, phrase, { bosses: [], leads })
  const first = hear(emptyContactForm, 'Dzwoniła pani Pytel, pyta o raty')
  expect(first).toMatchObject({ leadId: 'p', fromName: 'Elżbieta Pytel', fromPhone: '600 100 200' })
  // After "Anuluj" the form keeps its texts and forgets the client.
  for (const form of [first, { ...first, leadId: '' }])
    expect(hear(form, 'Majewski prosi o telefon')).toMatchObject({
      leadId: 'm',
      fromName: 'Jakub Majewski',
      fromPhone: '600 300 400',
    })

  expect(hear(first, 'chce rozłożyć składkę').topic).toBe('Dzwoniła pani Pytel, pyta o raty. Chce rozłożyć składkę')

  const typed = { fromName: 'Córka', fromPhone: '700 000 000' }
  expect(hear({ ...emptyContactForm, ...typed }, 'w sprawie pani Pytel')).toMatchObject({ ...typed, leadId: 'p' })
})

test.each([
  ['Dzwonił Łukasz Zieliński, chce ubezpieczyć dom', true],
  ['Dzwoniła pani Wrzos', true],
  ['Pyta o raty', false],
  ['Pytanie do Tomasza, czy możemy dać rabat', false],
  ['Paweł Lis prosi o telefon', false],
  ['Lis prosi o telefon', false],
  ['Dzwoniła Anna Lis, pyta o składkę', true],
  ['Dzwoniła pani Lis, pyta o składkę', true],
])('after "Anuluj" with Paweł Lis "%s" is about the next caller: %s', (phrase, isNext) => {
  const givenUp = { ...emptyContactForm, fromName: 'Paweł Lis', fromPhone: '601100200', topic: 'Szkoda' }
  const form = { ...givenUp, fromPhone: '602' }
  const bosses = [{ bossName: 'Tomasz Mróz' }] as Delegation[]
  const couple = ['Paweł Lis', 'Anna Lis'].map((name) => ({ id: name, name, phone: '601100200' })) as Lead[]
  expect(formOfNext(form, givenUp, phrase, { bosses, leads: couple })).toEqual(
    isNext ? { ...emptyContactForm, fromPhone: '602' } : null,
  )
})

test('an unknown caller who was given up is known by what was said of the matter', () => {
  const givenUp = { ...emptyContactForm, topic: 'Herr Grabarski hat angerufen' }
  expect(formOfNext(givenUp, givenUp, 'Karol Sikorski bittet um ein Angebot', { bosses: [], leads })).toEqual(
    emptyContactForm,
  )
  expect(formOfNext(givenUp, givenUp, 'Grabarski bittet um ein Angebot', { bosses: [], leads })).toBeNull()
})

test.each([
  ['Marek Zarębski', '601 222 301', 'marek'],
  ['pan Marek', '+48 601222301', 'marek'],
  ['pan Zarębski', '601222301', 'marek'],
  ['pani Zarębska', '601222301', 'alicja'],
  ['', '601222301', 'alicja'],
  ['Syn', '601222301', 'alicja'],
  ['Marek Zarębski', '', undefined],
])('of a couple with one number, "%s" at "%s" is %s', (fromName, fromPhone, id) => {
  const couple = [
    { id: 'alicja', name: 'Alicja Zarębska', phone: '601222301' },
    { id: 'marek', name: 'Marek Zarębski', phone: '601 222 301' },
  ] as Lead[]
  expect(clientOf({ ...emptyContactForm, fromName, fromPhone }, couple)?.id).toBe(id)
  const phrase = `Dzwonił ${fromName || 'ktoś'} w sprawie raty`
  const heard = withDictated({ ...emptyContactForm, fromPhone }, phrase, { bosses: [], leads: couple })
  if (fromPhone) expect(clientOf(heard, couple)?.id).toBe(id)
})

test.each([
  ['Dopisać trzech zawodników do polisy klubu Orkan', 'club'],
  ['Klub Orkan pyta o NNW', 'club'],
  ['Stłuczka, dzwonił Marek Sowiński', 'himself'],
  ['Pęknięta rura w domu', 'himself'],
])('a chairman who calls about "%s" is %s', (topic, id) => {
  const cards = [
    { id: 'van', name: 'Transport Marek Sowiński', clientType: 'Instytucja' },
    { id: 'club', name: 'Klub Sportowy Orkan', clientType: 'Instytucja', contactPerson: 'Marek Sowiński' },
    { id: 'himself', name: 'Marek Sowiński' },
  ].map((card) => ({ ...card, phone: '608111222' })) as Lead[]
  const form = { ...emptyContactForm, fromName: 'Marek Sowiński', fromPhone: '608111222', topic }
  expect(clientOf(form, cards)?.id).toBe(id)
})

test.each([
  ['Ewa Maj', '601', 'anna', 'anna 0'],
  ['Ewa Maj', '601', 'jan', 'jan 3'],
  ['', '601', 'jan', 'jan 3'],
  // His own card, without a number, is known by the colleague's.
  ['Iga Lis', '602', 'jan', 'jan 4'],
  ['Adam Kos', '603', 'anna', 'anna 2'],
  ['Adam Kos', '603', 'jan', 'jan 5'],
  // His wife is a colleague's client.
  ['Ola Kos', '603', 'jan', 'ola 6'],
  ['Ewa Maj', '601', 'ola', 'anna 0'],
])('where two advisers have cards, "%s" at %s who asks for %s is %s', (fromName, fromPhone, bossUid, id) => {
  const cards = [
    ['anna', 'Ewa Maj', '601'],
    ['anna', 'Iga Lis', '602'],
    ['anna', 'Meble sp. z o.o.', '603'],
    ['jan', 'Ewa Maj', '601'],
    ['jan', 'Iga Lis', ''],
    ['jan', 'Adam Kos', '603'],
    ['ola', 'Ola Kos', '603'],
  ].map(([agentUid, name, phone], place) => {
    const clientType = name.startsWith('Meble') ? 'Instytucja' : 'Osoba'
    return { id: `${agentUid} ${place}`, agentUid, name, clientType, phone: phone && `600700${phone}` } as Lead
  })
  const form = { ...emptyContactForm, fromName, fromPhone: `600700${fromPhone}`, bossUid }
  expect(clientOf(form, cards)?.id).toBe(id)
})
