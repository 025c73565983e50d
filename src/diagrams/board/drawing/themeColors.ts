/** The accent of selections, and the red of guides and of a connector's middle point. */
export const accent = '#6366f1'
export const red = '#f03e3e'

const light = {
  ground: '#fafafe',
  dots: 'rgba(0,0,0,0.11)',
  shapeShadow: 'rgba(0,0,0,0.1)',
  pictureShadow: 'rgba(0,0,0,0.15)',
  placeholder: '#e9ecef',
  placeholderLine: '#ced4da',
  labelGround: 'rgba(255,255,255,0.92)',
  watermark: 'rgba(0,0,0,0.3)',
}

const dark: typeof light = {
  ground: '#15151f',
  dots: 'rgba(255,255,255,0.07)',
  shapeShadow: 'rgba(0,0,0,0.5)',
  pictureShadow: 'rgba(0,0,0,0.5)',
  placeholder: '#23233a',
  placeholderLine: '#3a3a55',
  labelGround: 'rgba(19,19,31,0.9)',
  watermark: 'rgba(255,255,255,0.35)',
}

/** The board has a dark side of its own, whatever the app's theme is. */
export const themeColors = (isDark: boolean) => (isDark ? dark : light)
