import { stoodInFor } from '@/secretariat/agendas'
import type { Root } from '../root'

export default ({ absences, user }: Root) => stoodInFor(absences, user.uid).length > 0
