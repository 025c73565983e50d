/** How much an office may offer in the client panel beside insurance, and how long each text may be. */
export const offerLimits = {
  own: 8,
  ownName: 60,
  partners: 12,
  partnerName: 80,
  partnerText: 160,
  partnerPhone: 30,
  partnerLink: 300,
} as const
