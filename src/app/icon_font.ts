let isAsked = false

/** Vant's icon font is as heavy as all its other styles: it comes once there is something to see. */
export async function fetchIconFont() {
  if (isAsked) return
  isAsked = true
  try {
    const style = document.createElement('style')
    style.textContent = (await import('vant/es/icon/index.css?inline')).default
    // The styles of the controls change those of the icons, so they have to come later.
    document.head.prepend(style)
  } catch {
    isAsked = false
  }
}
