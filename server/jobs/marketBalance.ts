// The wallet's sum on its owner's profile, for screens that have it before they ask.
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import type { Follower } from '../database/contract'
import type { Wallet } from '../money/wallets'
import { job } from './frame/job'

const copyBalance: Follower<Wallet> = {
  collection: 'wallets',
  copyFormat: 1,
  async follow({ id, after }, tx) {
    if (!after) return
    const marketBalance = ((after.wlasne ?? 0) + (after.premia ?? 0)) / 100
    const profile = await tx.find<UserProfile>(userPath(id))
    if (profile && (profile.marketBalance ?? 0) !== marketBalance) tx.update(userPath(id), { marketBalance })
  },
}

export default job({ followers: [copyBalance] })
