import { WindowFrame, type WindowProps } from './WindowFrame'

/** Details beside a list. It is open while it is drawn. */
export function Drawer(props: WindowProps) {
  return <WindowFrame {...props} kind="drawer" veilClassName="z-drawer items-end justify-end" />
}
