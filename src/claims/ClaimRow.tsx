import { FileText, UserRound } from 'lucide-react'
import type { ReactNode } from 'react'
import type { Sprawa } from './caseServices'

interface Props {
  claim: Sprawa
  title: string
  text: string
  onOpen: () => void
  'data-testid'?: string
  /** Further lines and signs. */
  children?: ReactNode
}

/** A claim in a list, opened by a press. */
export function ClaimRow({ claim, title, text, onOpen, children, ...button }: Props) {
  const Picture = claim.osobowa ? UserRound : FileText
  return (
    <li>
      <button
        {...button}
        type="button"
        onClick={onOpen}
        className="flex w-full items-start gap-2.5 rounded-md px-2 py-2 text-left transition-colors hover:bg-fill"
      >
        <Picture className="mt-0.5 text-muted" />
        <span className="min-w-0 flex-1">
          <span className="block font-medium wrap-anywhere">{title}</span>
          <span className="caption num block">{text}</span>
          {children}
        </span>
      </button>
    </li>
  )
}
