import { useEffect, useState } from 'react'
import { db } from '@/platform/database'
import { type ProduktKatalogu, wczytajKatalogOwu } from './catalogue'

/** All products, read afresh when `occasion` changes. After a failure the old list stays. */
export function useLibraryProducts(occasion = '') {
  const [catalogue, setCatalogue] = useState<readonly ProduktKatalogu[]>([])
  const [hasFailed, setHasFailed] = useState(false)
  const [round, setRound] = useState(0)

  useEffect(() => {
    let isWanted = true
    wczytajKatalogOwu(db).then(
      (products) => {
        if (!isWanted) return
        setCatalogue(products)
        setHasFailed(false)
      },
      (error: unknown) => {
        console.error('[useLibraryProducts]', error)
        if (isWanted) setHasFailed(true)
      },
    )
    return () => {
      isWanted = false
    }
  }, [occasion, round])

  return { catalogue, hasFailed, reload: () => setRound((count) => count + 1) }
}
