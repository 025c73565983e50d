/** The ids of the elements that the guide points at. */
export const portfolioAnchors = {
  types: 'guide-portfel-typy',
  earnings: 'guide-portfel-wynagrodzenie',
}
