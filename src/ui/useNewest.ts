import { useLayoutEffect, useRef } from 'react'

/** The value of the last render, for work that ends long after the click that began it. */
export function useNewest<Value>(value: Value): { readonly current: Value } {
  const newest = useRef(value)
  useLayoutEffect(() => {
    newest.current = value
  })
  return newest
}
