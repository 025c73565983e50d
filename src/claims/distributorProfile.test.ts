import { expect, test } from 'vitest'
import type { ProfilIdd } from '@/core/records/user'
import { scalProfilIdd, trybSzkodyDlaTowarzystwa } from './distributorProfile'

test.each<[ProfilIdd, string, string | null]>([
  [{ status: 'wylaczny', towarzystwaLista: ['Allianz'] }, 'TU Allianz Polska S.A.', 'agent_reprezentowane'],
  [{ status: 'multiagencja', towarzystwa: 'PZU; Warta' }, 'Warta', 'agent_reprezentowane'],
  [{ status: 'multiagencja', towarzystwa: 'PZU i Warta' }, 'PZU', 'agent_reprezentowane'],
  [{ status: 'wylaczny', towarzystwa: 'TU i Reasekuracji WARTA S.A.' }, 'Warta', 'agent_reprezentowane'],
  [{ status: 'multiagencja', towarzystwa: 'PZU', towarzystwaLista: ['Warta'] }, 'PZU', 'agent_inne_tu'],
  [{ status: 'wylaczny', towarzystwa: 'PZU' }, '', 'agent_inne_tu'],
  [{ status: 'wylaczny', towarzystwaLista: [' '] }, 'PZU', null],
  [{ towarzystwa: 'PZU' }, 'PZU', null],
  [{ status: 'broker' }, 'PZU', 'broker'],
])('%j handles a claim against "%s" as %s', (idd, insurer, mode) => {
  expect(trybSzkodyDlaTowarzystwa(idd, insurer)).toBe(mode)
})

test('an answer keeps what it does not speak of', () => {
  const stored: ProfilIdd = { status: 'wylaczny', towarzystwa: 'PZU', numerRpu: '123' }
  expect(scalProfilIdd(stored, { status: 'broker' })).toEqual({ ...stored, status: 'broker', towarzystwaLista: [] })
  expect(scalProfilIdd(stored, { status: '', towarzystwaLista: [' NN', 'Warta', 'NN'] })).toEqual({
    ...stored,
    towarzystwa: 'NN, Warta',
    towarzystwaLista: ['NN', 'Warta'],
  })
})
