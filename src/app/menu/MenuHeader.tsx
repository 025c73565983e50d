import { Bell, SquarePen } from 'lucide-react'
import type { Ref } from 'react'
import { brandLine } from '@/core/settings'
import { classes } from '@/ui/classes'
import { IconButton } from '@/ui/IconButton'
import { LogoBiuraWMenu } from '@/ui/LogoBiuraWMenu'
import { ChatPlace } from '@/ui/Notice'
import { useText } from '@/ui/useText'
import { Brand } from './Brand'

export interface OfficeLogo {
  logo: string
  nazwa?: string
  tryb?: string
}

interface Props {
  officeLogo: OfficeLogo
  folded: boolean
  /** On a phone the messenger's button stands in the header, not in the menu. */
  isPhone: boolean
  unread: number
  bellRef: Ref<HTMLButtonElement>
  onBell: () => void
  onQuickCapture: () => void
}

export function MenuHeader({ officeLogo, folded, isPhone, unread, bellRef, onBell, onQuickCapture }: Props) {
  const { t } = useText()

  return (
    <div
      className={classes(
        'flex items-center',
        folded ? 'flex-col gap-2 pt-3.5 pb-1' : 'min-h-15 justify-between gap-1 py-2 pr-2.5 pl-3.5 max-md:pr-1.5',
      )}
    >
      {officeLogo.logo ? (
        <LogoBiuraWMenu {...officeLogo} zwiniete={folded} />
      ) : (
        <Brand size={32} name={folded ? undefined : 'KELVO'} caption={brandLine} />
      )}
      <div className={classes('flex flex-none [&_svg]:size-4.5', folded && 'flex-col')}>
        <IconButton
          id="guide-zrzut-mysli"
          label={t('quickCapture.tooltip')}
          icon={SquarePen}
          onClick={onQuickCapture}
        />
        <IconButton
          ref={bellRef}
          label={t('app.notificationCenter')}
          icon={Bell}
          count={unread}
          aria-haspopup="dialog"
          onClick={onBell}
        />
        {!isPhone && <ChatPlace />}
      </div>
    </div>
  )
}
