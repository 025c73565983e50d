/** What else an office holds under a client's number or address, as `gdprOtherRecords` tells it. */
export interface OtherRecords {
  cards: {
    id: string
    /** As whoever asks may see it. */
    name: string
    agentEmail: string
    isDeletedForGood: boolean
  }[]
  /** Those noted under "Przychodzące" that belong to no card. */
  calls: { id: string; name: string; createdAt: string }[]
}
