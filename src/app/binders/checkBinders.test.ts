import { expect, test } from 'vitest'
import { checkBinders } from './checkBinders'

test.each([
  [['views/list.tsx', 'views/office.tsx', 'views/office.when.ts', 'card/left/40-claims.tsx'], null],
  [['views/list.tsx', 'windows/sms.tsx', 'windows/smss.when.ts'], 'windows/smss.when.ts'],
  [['views/list.tsx', 'views/office.tsx'], 'needs office.when.ts'],
])('the build with %j stops at %s', (files, fault) => {
  const build = () => checkBinders(files)
  if (fault) expect(build).toThrow(fault)
  else expect(build).not.toThrow()
})
