import { WindowFrame, type WindowProps } from './WindowFrame'

interface Props extends WindowProps {
  /** Room for tables and charts. */
  wide?: boolean
}

/** Details beside a list. It is open while it is drawn. */
export function Drawer({ wide, ...frame }: Props) {
  return (
    <WindowFrame
      {...frame}
      kind="drawer"
      veilClassName="z-drawer items-end justify-end"
      frameClassName={wide ? 'md:w-215' : undefined}
    />
  )
}
