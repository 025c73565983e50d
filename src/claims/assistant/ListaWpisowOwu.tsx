import { Quote } from 'lucide-react'
import type { WpisPolaOwu } from '@/core/records/terms'
import { linkDoStronyOwu } from '@/terms/reportingRules'
import { useText } from '@/ui/useText'

interface Props {
  lista: readonly WpisPolaOwu[]
  /** The document of the terms. */
  owuUrl: string | undefined
}

/** What the terms say in one matter, with the words and the page where they say it. */
export function ListaWpisowOwu({ lista, owuUrl }: Props) {
  const { t } = useText('szkody')
  return (
    <ul className="flex flex-col gap-2 empty:hidden">
      {lista.map(({ wariant, wartosc, liczba, jednostka, cytat, strona }, place) => {
        const page = strona ? linkDoStronyOwu(owuUrl, strona) : ''
        return (
          <li key={place} className="wrap-anywhere">
            <strong className="font-semibold">
              {wariant && `${wariant}: `}
              {wartosc || [liczba, jednostka].filter((part) => part != null).join(' ')}
            </strong>
            {(cytat || page) && (
              <p className="flex gap-1.5 text-sm text-soft italic">
                <Quote size={14} className="mt-0.5 text-muted" />
                <span>
                  {cytat}{' '}
                  {page && (
                    <a href={page} target="_blank" rel="noopener noreferrer" className="link not-italic">
                      {t('strona', { n: strona })}
                    </a>
                  )}
                </span>
              </p>
            )}
          </li>
        )
      })}
    </ul>
  )
}
