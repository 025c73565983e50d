/*
 * Checks how file names are cleaned, how storage paths are built from them, which media types each
 * kind of upload takes and how sizes are shown.
 */
import { expect, test } from 'vitest'
import { acceptsFileType, bezpiecznaNazwaPliku, fileLimits, formatFileSize, rozszerzeniePliku } from './fileRules'
import { storagePath } from '../database/paths'

test('a safe name keeps its extension', () => {
  expect(bezpiecznaNazwaPliku('zdjęcie szkody (1).JPG')).toBe('zdjecie_szkody_1_.JPG')
  // 204 characters are cut to the last 80, so 76 letters and `.PDF` remain; the extension is then
  // read in lower case.
  expect(rozszerzeniePliku(bezpiecznaNazwaPliku(`${'a'.repeat(200)}.PDF`))).toBe('pdf')
  expect(rozszerzeniePliku('umowa')).toBe('')
})

test('no name leads out of its folder', () => {
  expect(storagePath('chat_files', '..', '', '1_../a\\b\n.pdf')).toBe('chat_files/_/_/1___a_b_.pdf')
})

test.each([
  ['claimFile', 'image/heic', true],
  ['medicalFile', 'image/heic', false],
  ['voiceMessage', 'audio/webm;codecs=opus', true],
  ['chatFile', '', true],
] as const)('%s takes "%s": %s', (kind, type, isTaken) => {
  expect(acceptsFileType(fileLimits[kind], type)).toBe(isTaken)
})

test('sizes are whole units', () => {
  // 1536 bytes are 1.5 KB, which rounds up to 2.
  expect([0, 500, 1536, 10 * 1024 ** 2].map(formatFileSize)).toEqual(['0 B', '500 B', '2 KB', '10 MB'])
})
