import { expect, test } from 'vitest'
import {
  isAgreedMeeting,
  isMeetingWithClient,
  kindOfTyped,
  meetingTypeLabel,
  scoreAfterStatusChange,
  statusLabel,
  validateLeadBasics,
} from './leadVocabulary'

test('stored values are shown by their label, unknown ones as they are', () => {
  expect(
    ['NIESTANDARDOWY', 'strefa_wymiany', 'Do weryfikacji', undefined].map((status) => statusLabel(status)),
  ).toEqual(['Niestandardowy', 'Na Giełdzie', 'Do weryfikacji', ''])
  expect(meetingTypeLabel('Telefon/Spotkanie')).toBe('Telefon')
})

test.each([
  [10, 'Brak kontaktu', 0],
  [70, 'Brak kontaktu', 55],
  [70, 'Niezainteresowany', 0],
  [70, 'NIESTANDARDOWY', 70],
  [9, 'Umówiony', 70],
])('score %i after a change to %s is %i', (leadScore, status, after) => {
  expect(scoreAfterStatusChange({ leadScore }, status)).toBe(after)
})

test.each([
  ['Umówiony', 9],
  ['Niezainteresowany', 0],
])("the AI's 9 of 10 after a change to %s is %i", (status, after) => {
  expect(scoreAfterStatusChange({ leadScore: 9, aiSummary: '{}' }, status)).toBe(after)
})

test.each<[Parameters<typeof validateLeadBasics>[0], string | null]>([
  [{ name: ' ', phone: '600' }, 'Imię i nazwisko jest wymagane'],
  [{ clientType: 'Instytucja', name: '', phone: '600' }, 'Nazwa firmy jest wymagana'],
  [{ name: 'Jan' }, 'Podaj numer telefonu lub adres e-mail'],
  [{ name: 'Jan', email: 'jan@poczta.example' }, null],
])('%o lacks: %s', (lead, message) => {
  expect(validateLeadBasics(lead)).toBe(message)
})

test.each([
  ['Call Mr Kowalski', true],
  ['Herrn Kowalski anrufen', true],
  ['Ruf Frau Weiß zurück', true],
  ['Rückruf Müller', true],
  ['Zavolat panu Novákovi', true],
  ['Обади се на Иванов', true],
  ['Τηλεφώνημα στον Νίκο', true],
  ['Sună la domnul Popescu', true],
  ['Berufsunfähigkeit besprechen', false],
  ['Video call with Mr Kowalski', false],
  ['Rappel de paiement', false],
  ['Omówienie OC', false],
])('"%s" is a call: %s', (topic, isCall) => {
  expect(kindOfTyped(topic)).toBe(isCall ? '' : 'meeting')
})

test.each<[Parameters<typeof isMeetingWithClient>[0], isMeeting: boolean, isAgreed: boolean]>([
  [{ topic: 'Spotkanie osobiste' }, true, true],
  [{ topic: 'Podpisanie polisy' }, true, true],
  [{ topic: 'Rozmowa telefoniczna' }, false, false],
  [{ topic: 'Telefon/Spotkanie' }, false, false],
  [{ topic: 'Przygotowanie oferty' }, false, false],
  [{ topic: 'Drugie spotkanie z obojgiem' }, true, false],
  [{ topic: 'Zadzwonić i umówić spotkanie' }, false, false],
  [{ topic: 'Spotkanie', source: 'opportunity' }, false, false],
  [{ topic: 'Omówienie OC floty', kind: 'meeting' }, true, true],
  [{ topic: 'Omówienie OC floty', id: 'poll_1' }, true, true],
  [{ topic: 'Telefon o OC floty', id: 'slot_1', kind: kindOfTyped('Telefon o OC floty') }, false, false],
  [{ topic: 'Telefon o OC floty', id: 'slot_1' }, false, false],
  [{ topic: 'Przygotowanie oferty', id: 'poll_1', kind: '' }, false, false],
  [{}, false, false],
])('%j is a meeting with the client: %s, and he is reminded of it: %s', (item, isMeeting, isAgreed) => {
  expect([isMeetingWithClient(item), isAgreedMeeting(item)]).toEqual([isMeeting, isAgreed])
})
