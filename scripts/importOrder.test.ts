import { RuleTester } from 'oxlint/plugins-dev'
import { describe, test } from 'vitest'
import plugin from './importOrder.js'

Object.assign(RuleTester, { describe, it: test })

const refused = (filename: string, code: string, message: string) => ({ filename, code, errors: [{ message }] })

new RuleTester().run('import-order', plugin.rules['import-order'], {
  valid: [
    { filename: 'src/claims/a.ts', code: "import '@/leads/x'; import './b'; import 'zod'; import('@/ui/y')" },
    { filename: 'server/jobs/a.ts', code: "import '@/core/x'; import '@server/files/store'" },
    { filename: 'src/leads/a.test.ts', code: "import '@/claims/x'" },
  ],
  invalid: [
    refused('src/leads/a.ts', "import { x } from '@/claims/x'", 'leads stands below claims'),
    refused('src/leads/card/a.ts', "export * from '../../claims/x'", 'leads stands below claims'),
    refused('src/leads/a.ts', "import('@/claims/x')", 'leads stands below claims'),
    refused('src/leads/a.ts', 'import(`../claims/x`)', 'leads stands below claims'),
    refused('src/leads/a.ts', "type X = import('@/claims/x').X", 'leads stands below claims'),
    refused('src/ui/a.ts', "import '../../server/log'", 'ui stands below server'),
    refused('server/a.ts', "import '@/platform/x'", 'server stands below platform'),
    refused('src/novelty/a.ts', "import '@/core/x'", 'novelty has no place in the order of folders'),
  ],
})
