import { fileLimits } from '@/core/limits/fileRules'
import type { FileFolder } from '../fileFolder'

/** `owu_source/<product>/<file>`: the PDFs of the terms, to which answers and benefits link. */
export const termsSources: FileFolder = {
  name: 'owu_source',
  depth: 2,
  limit: fileLimits.termsSource,
  mayWrite: ({ caller }) => caller.isSuperAdmin,
  mayRead: () => true,
}
