import { expect, test, vi } from 'vitest'
import { readPolicyDocument } from '@/voice/notes/readPolicyDocument'
import { extractDocumentText } from './extractDocumentText'
import { type FileDeps, readPolicyFile } from './policyFiles'

vi.mock('./extractDocumentText', { spy: true })
vi.mock('@/voice/notes/readPolicyDocument', { spy: true })

test('terms bring nothing, but a scan without a legible word has failed', async () => {
  vi.mocked(readPolicyDocument).mockResolvedValue({ isPolicy: false })
  const deps = { formNow: () => ({ policies: [{ id: 'dom' }] }) } as unknown as FileDeps
  const read = (text: string) => {
    vi.mocked(extractDocumentText).mockResolvedValueOnce(text)
    return readPolicyFile(deps, 'dom', new File(['%PDF'], 'plik.pdf'))
  }
  expect([await read('Ogólne warunki. '.repeat(10)), await read('')]).toEqual([0, null])
})
