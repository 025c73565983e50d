import { LogoMark } from '@/ui/LogoMark'

interface Props {
  name?: string
  caption?: string
  size: number
}

/** The product's tile with its name, at the top of the menu and of the phone's header. */
export function Brand({ name, caption, size }: Props) {
  return (
    <div className="flex min-w-0 items-center gap-2.5">
      <LogoMark size={size} />
      {name && (
        <p className="min-w-0 text-2xs leading-4 text-muted *:block *:truncate">
          <b className="text-base leading-4 font-bold tracking-wider text-text">{name}</b>
          {caption && <span>{caption}</span>}
        </p>
      )}
    </div>
  )
}
