import { type ComponentProps, createContext, use, useLayoutEffect } from 'react'
import { useBusy } from './useBusy'
import { useWaitingFocus } from './useWaitingFocus'

/** Takes what the main button of a form, or Enter in its field, has returned. */
export const StoringContext = createContext<(outcome: unknown) => void>(() => {})

/** Tells a window of each form in it that begins to be stored (1), and that no longer is (-1). */
export const StoringCounter = createContext<(change: number) => void>(() => {})

interface Props extends ComponentProps<'div'> {
  /** Something else than a button in it or its Enter stores them, such as the form around. */
  isStoring?: boolean
}

/** The fields that one button stores, with it. What is typed meanwhile would go with them, so they take nothing then. */
export function StoredFields({ isStoring, ...fields }: Props) {
  const [isSaving, run] = useBusy()
  const isInert = isStoring || isSaving
  useWaitingFocus(isInert)
  const count = use(StoringCounter)
  useLayoutEffect(() => {
    if (!isInert) return
    count(1)
    return () => count(-1)
  }, [isInert, count])
  // A failure is its button's to tell.
  const storeWith = (outcome: unknown) => void run(() => outcome).catch(() => {})

  return (
    <StoringContext value={storeWith}>
      <div tabIndex={-1} className="min-w-0 outline-none">
        <div {...fields} inert={isInert} />
      </div>
    </StoringContext>
  )
}
