import { TesterProgramPanel } from '../banners/TesterProgramPanel'
import type { BinderProps } from '../root'

export default function TesterProgram({ root }: BinderProps) {
  return <TesterProgramPanel user={root.user} />
}
