import { runsOffice } from '@/settings/settingsPanel'
import type { Root } from '../../root'

export default ({ user }: Root) => runsOffice({ user })
