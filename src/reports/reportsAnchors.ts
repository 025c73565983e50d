/** The guide points at this element. The menu entry would not do: managers come here from their panel. */
export const reportsAnchors = { figures: 'guide-reports' }
