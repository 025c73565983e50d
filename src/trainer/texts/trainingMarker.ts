/** Parts a summary: what stands before it goes to the client's card, the rest is for the agent alone. */
export const trainingMarker = '=== TRENING ==='
