/*
 * Starts a language choice and the loading of all texts together, and expects German for both keys
 * once both are done.
 */
import { expect, test, vi } from 'vitest'

vi.resetModules()

test('a language chosen just before the whole app loads comes with all of its texts', async () => {
  const { loadAllTexts, setLanguage } = await import('./language')
  const { translate } = await import('@/core/texts/text')
  await Promise.all([setLanguage('de'), loadAllTexts()])
  expect([translate('auth.password'), translate('nav.settings')]).toEqual(['Passwort', 'Einstellungen'])
})
