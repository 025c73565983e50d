// Confirms applications. It comes back later to see that none was broken off.
import { noteUnsentConfirmation, sendConfirmation, settleLostConfirmation } from '../recruitment/confirmation'
import { job } from './frame/job'

export default job<{ candidateId: string }>({
  tellsPeople: true,
  async work({ payload: { candidateId }, ...services }) {
    const outcome = await sendConfirmation(services, candidateId, {
      from: ({ emailPotwierdzenie }) => emailPotwierdzenie?.stan === 'czeka',
    })
    if (outcome === 'juz_wyslane') await settleLostConfirmation(services, candidateId)
  },
  giveUp: ({ payload: { candidateId }, ...services }) => noteUnsentConfirmation(services, candidateId),
})
