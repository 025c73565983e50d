/*
 * Checks that starter blocks of two scenarios come in the expected order and still carry the name
 * mark, followed by two line breaks, once they are rendered as HTML.
 */
import { expect, test } from 'vitest'
import { prepareTemplate, renderEmailHtml } from '@/core/email/renderEmailHtml'
import { buildStarterBlocks } from './starterBlocks'

test.each([
  ['WELCOME', ['text', 'card', 'button']],
  ['IDLE_GHOSTS', ['text', 'button']],
] as const)('the starter of %s is ready for the mailer to fill in the name', (scenario, types) => {
  const template = prepareTemplate({ blocks: buildStarterBlocks(scenario, 'joanna@biuro.pl') })
  expect(template.blocks?.map(({ type }) => type)).toEqual(types)
  expect(renderEmailHtml(template)).toContain('{{imie}},<br /><br />')
})
