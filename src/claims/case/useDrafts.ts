import { useState } from 'react'

export interface Drafts<Fields> {
  drafts: Partial<Fields>
  setDraft: <Name extends keyof Fields>(name: Name, draft: Fields[Name]) => void
  /** Once it is saved. What was typed meanwhile stays. */
  dropDraft: <Name extends keyof Fields>(name: Name, saved: Fields[Name] | undefined) => void
}

/** What has been typed and not saved yet. A field that nobody has touched has no draft and follows the record. */
export function useDrafts<Fields>(): Drafts<Fields> {
  const [drafts, setDrafts] = useState<Partial<Fields>>({})
  return {
    drafts,
    setDraft: (name, draft) => setDrafts((old) => ({ ...old, [name]: draft })),
    dropDraft: (name, saved) => setDrafts((old) => (old[name] === saved ? { ...old, [name]: undefined } : old)),
  }
}
