import type { Root } from '../root'

export default ({ user }: Root) => user.strukturaId
