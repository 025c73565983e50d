import { expect, test } from 'vitest'
import {
  type BlokadaKalendarza,
  domyslnaBlokada,
  opisBlokady,
  sprawdzBlokade,
  znajdzKolizjeBlokad,
} from './calendarBlocks'

function block(changes: Partial<BlokadaKalendarza> = {}): BlokadaKalendarza {
  return { ...domyslnaBlokada, id: 'b1', ...changes }
}

test('a form is stored in its normal form', () => {
  const form = block({ od: '8.30', do: '9:00', dni: [5, 0, 5, 9], dataOd: 'jutro', etykieta: ` a  ${'b'.repeat(70)}` })
  expect(sprawdzBlokade(form)).toEqual({
    ok: true,
    blokada: block({ od: '08:30', do: '09:00', dni: [0, 5], etykieta: `a ${'b'.repeat(58)}`, aktywna: true }),
  })
})

test.each([
  [{ do: '24:00' }, 'bladFormatGodzin'],
  [{ od: '12:00' }, 'bladKoniecPrzedPoczatkiem'],
  [{ dni: [] }, 'bladBrakDni'],
  [{ dataOd: '2026-03-02', dataDo: '2026-03-01' }, 'bladDataKonca'],
])('%j is refused with %s', (changes, kod) => {
  expect(sprawdzBlokade(block(changes))).toMatchObject({ ok: false, kod })
})

const wednesday = '2026-03-11'
const saturday = '2026-03-14'

test.each([
  [{}, { data: wednesday, godzina: '11:30' }, wednesday],
  [{}, { data: wednesday, godzina: '07:30' }, wednesday],
  [{}, { data: wednesday, godzina: '07:30', godzinaKoniec: '08:00' }, undefined],
  [{}, { data: wednesday, godzina: '12:00' }, undefined],
  [{}, { data: wednesday }, wednesday],
  [{}, { data: saturday }, undefined],
  [{}, { data: saturday, dataKoniec: '2026-03-17', godzina: '15:00' }, '2026-03-16'],
  [{ aktywna: false }, { data: wednesday }, undefined],
  [{ dataDo: '2026-03-10' }, { data: wednesday }, undefined],
  [{ dni: [], dataOd: saturday }, { data: saturday }, saturday],
  [{ dni: [], dataOd: wednesday }, { data: saturday }, undefined],
  [{ od: 'rano' }, { data: wednesday, godzina: '09:00' }, undefined],
])('working mornings with %j against the term %j collide on %s', (changes, term, day) => {
  const collisions = znajdzKolizjeBlokad({
    uzytkownicy: [{ email: 'Anna@biuro.pl', kalendarzBlokady: [block(changes)] }],
    emaile: ['obcy@biuro.pl', 'anna@biuro.pl'],
    terminy: [term],
  })
  expect(collisions).toMatchObject(day ? [{ email: 'Anna@biuro.pl', name: 'Anna@biuro.pl', data: day }] : [])
})

test.each([
  [{ dni: [0, 6] }, 'So Nd, 08:00 do 12:00'],
  [{ dni: [], dataOd: wednesday, dataDo: saturday }, '11.03.2026 do 14.03.2026, 08:00 do 12:00'],
  [{ dni: [], dataOd: saturday, od: '00:00', do: '23:59' }, '14.03.2026, cały dzień'],
  [
    { dni: [0, 1, 2, 3, 4, 5, 6], dataOd: wednesday, dataDo: saturday },
    'codziennie (od 11.03.2026 do 14.03.2026), 08:00 do 12:00',
  ],
])('%j reads "%s"', (changes, description) => {
  expect(opisBlokady(block(changes))).toBe(description)
})
