import { expect, test } from 'vitest'
import { readSettings, unknownSettings } from './settings'

test.each([
  [{ PORT: 'eighty' }, 'The setting PORT must be a number from 0 to 65535.'],
  [{ DATABASE_URL: 'mysql://x' }, 'The setting DATABASE_URL must be a postgres:// address.'],
  [{ PUBLIC_URL: 'kelvo.example' }, 'The setting PUBLIC_URL must be an http or https address.'],
  [{ SUPER_ADMIN_EMAILS: 'a@b.pl;c@d.pl' }, /^The setting SUPER_ADMIN_EMAILS must be e-mail addresses/],
  [{ OWNER_PASSWORD: 'short' }, /^The setting OWNER_PASSWORD must be at least 8/],
  [{ TEST_PROVIDERS: '1', PUBLIC_URL: 'https://kelvo.example' }, /TEST_PROVIDERS/],
])('%j stops the start', (environment, sentence) => {
  expect(() => readSettings(environment)).toThrow(sentence)
})

test('an empty value counts as not set, and addresses are tidied', () => {
  const settings = readSettings({ DATABASE_URL: '', PUBLIC_URL: 'https://k.pl/', SUPER_ADMIN_EMAILS: 'A@k.pl, b@k.pl' })
  expect(settings).toMatchObject({ PORT: 3000, PUBLIC_URL: 'https://k.pl', SUPER_ADMIN_EMAILS: ['a@k.pl', 'b@k.pl'] })
})

test('misspelt names are found, and offer no AI', () => {
  const names = ['SMTP_URL', 'SMTP_ULR', 'AI_KEY_ANTHROPIC', 'AI_KEY_ANTROPIC', 'NODE_OPTIONS']
  expect(unknownSettings(names)).toEqual(['SMTP_ULR', 'AI_KEY_ANTROPIC'])
  expect(readSettings({ AI_KEY_ANTROPIC: 'k' }).aiKeys).toEqual({})
})
