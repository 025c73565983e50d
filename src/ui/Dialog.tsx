import { classes } from './classes'
import { WindowFrame, type WindowProps } from './WindowFrame'

const widths = { sm: 'md:max-w-100', md: 'md:max-w-140', lg: 'md:max-w-200', xl: 'md:max-w-280' }

interface Props extends WindowProps {
  /** Question, form, form with a preview or a list, workspace. */
  size?: keyof typeof widths
  /** Keeps its full height whatever it holds, so tabs and arriving data do not make it jump. */
  tall?: boolean
}

/** A window for one task. It is open while it is drawn. */
export function Dialog({ size = 'md', tall, ...frame }: Props) {
  return (
    <WindowFrame
      {...frame}
      kind="dialog"
      veilClassName="z-dialog items-end justify-center md:items-center md:p-4"
      frameClassName={classes(widths[size], tall && 'h-[90dvh]')}
    />
  )
}
