import { expect, test } from 'vitest'
import { menuFor, type MenuRights } from './menuEntries'

const agent: MenuRights = {
  user: { email: 'agent@kelvo.example' },
  userOrgId: 'biuro',
  currentUserRole: 'Doradca',
  isAdmin: false,
  hasDelegations: false,
  hasAssistants: false,
  hasOwnMatters: false,
  polecajacyWlaczone: true,
  panelKlientaWlaczony: false,
}

function idsFor(change: Partial<MenuRights>): string[] {
  const { blocks, groups, afterGroups, footer } = menuFor({ ...agent, ...change }, () => true)
  return [...blocks.flat(), ...groups.flatMap(({ entries }) => entries), ...afterGroups, ...footer].map(({ id }) => id)
}

const manager = { currentUserRole: 'Manager Zespołu', isAdmin: true }

test.each<[string, Partial<MenuRights>, string[], string[]]>([
  ['the manager of an office', manager, ['panel_menadzera', 'user_management'], ['reports']],
  ['a manager without an office', { ...manager, userOrgId: 'ind_7' }, ['user_management'], []],
  ['a director', { user: { strukturaId: 'north' } }, ['panel_menadzera', 'struktura'], []],
  ['an assistant', { hasDelegations: true }, ['secretariat'], []],
  ['an adviser with an assistant', { hasAssistants: true }, ['office'], []],
  ['an adviser whose assistant has left him documents to be signed', { hasOwnMatters: true }, ['office'], []],
  ['the owner', { user: { email: 'owner@kelvo.example' } }, ['devboard', 'super_admin_dashboard'], []],
  [
    'an office with a panel and no referrers',
    { polecajacyWlaczone: false, panelKlientaWlaczony: true },
    ['z_panelu'],
    ['polecajacy'],
  ],
])('how the menu of %s differs from that of an agent', (_who, change, more, less) => {
  const [usual, own] = [idsFor({}), idsFor(change)]
  expect(own.filter((id) => !usual.includes(id))).toEqual(more)
  expect(usual.filter((id) => !own.includes(id))).toEqual(less)
})

test('blocks and groups of which the person may open nothing are left out', () => {
  expect(menuFor(agent, (id) => id === 'list' || id === 'trash')).toMatchObject({
    blocks: [[{ id: 'list' }]],
    groups: [{ id: 'ustawienia', entries: [{ id: 'trash' }] }],
  })
})
