import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { czyWersjaZDniaZawarcia, dopiszSzkodeOsobie, ustawOwuPolisy, wersjaNaDzien } from './policyTerms'

const versions = [
  { id: 'v1', data_od: '1.01.2021', data_do: '31.12.2022', status: 'poprzednia' as const },
  { id: 'v2', data_od: '2023-01-01', status: 'aktualna' as const, kod_owu: 'B', owu_url: 'https://tu.example/b.pdf' },
]

test.each([
  ['15.03.2022', 'v1', true],
  ['2024-03-15', 'v2', true],
  ['2019-05-01', 'v2', false],
  ['', 'v2', true],
])('a policy of "%s" has the terms %s', (start, id, isOfThatDay) => {
  const version = wersjaNaDzien(versions, start)
  expect([version?.id, czyWersjaZDniaZawarcia(version, start)]).toEqual([id, isOfThatDay])
})

const first = { insurer: 'PZU', product: 'Dom', number: '1' }
const second = { insurer: 'PZU', product: 'Życie', number: '2' }
const claim = { id: 'c', date: '2026-01-10', type: 'Operacja', amount: '' }
const leadWith = (lead: Partial<Lead>) => ({ id: 'lead', name: 'Anna Lis', ...lead }) as Lead

test('the link lands on the policy that was shown, wherever it stands now, and on its copy', () => {
  const patch = { produktId: 'p' }
  const stored = leadWith({ policies: [second, first], activePolicy: second })
  const changed = ustawOwuPolisy(stored, second, patch)
  expect(changed?.policies).toMatchObject([{ number: '2', owu: { produktId: 'p', dodatki: [] } }, first])
  expect(changed?.activePolicy).toBe(changed?.policies?.[0])
  expect(ustawOwuPolisy(leadWith({ activePolicy: first }), first, patch)).toMatchObject({
    activePolicy: { owu: patch },
  })
  expect(ustawOwuPolisy(leadWith({ policies: [first] }), second, patch)).toBeNull()
})

test.each([
  ['łukasz wozniak', ['Anna Lis', 'Łukasz Woźniak'], 1],
  ['Obcy Człowiek', ['Łukasz Woźniak', 'Anna Lis'], 1],
  ['Obcy Człowiek', [], 0],
])('a claim of %s is noted beside one of %j', (person, names, index) => {
  const policy = { ...first, members: names.map((name) => ({ name, isMain: name === 'Anna Lis' })) }
  const changed = dopiszSzkodeOsobie(leadWith({ policies: [policy] }), policy, person, claim)
  expect(changed?.policies?.[0].members?.[index]).toMatchObject({ claims: [claim] })
})
