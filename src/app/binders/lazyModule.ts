import { useEffect, useState } from 'react'

/** Code that is fetched on first use. Unlike React's `lazy`, what has arrived is drawn without a fallback between. */
export interface LazyModule<Content> {
  load(): Promise<Content>
  loaded?: Content
}

export function lazyModule<Content>(fetchContent: () => Promise<Content>): LazyModule<Content> {
  const module: LazyModule<Content> = { load: async () => (module.loaded ??= await fetchContent()) }
  return module
}

/** Nothing until the module is there. A failed fetch is thrown to the nearest error boundary. */
export function useLoaded<Content>(module: LazyModule<Content>): Content | undefined {
  const [outcome, setOutcome] = useState<{ content?: Content; failure?: unknown }>({ content: module.loaded })

  useEffect(() => {
    module.load().then(
      (content) => setOutcome((known) => (known.content === content ? known : { content })),
      (failure: unknown) => setOutcome({ failure }),
    )
  }, [module])

  if (outcome.failure) throw outcome.failure
  return outcome.content
}
