/** Below this width for texts of normal size, what stands side by side needs a line each. */
const NARROW = 360

/**
 * People enlarge texts in the settings of their phone or messaging app, which boxes do not notice by themselves:
 * `--hv-text` says how much, and `data-narrow` that little fits on a line.
 */
export function followTextSize() {
  const page = document.documentElement
  const probe = document.createElement('span')
  probe.textContent = '一'
  probe.setAttribute('aria-hidden', 'true')
  probe.style.cssText =
    'position:absolute;top:0;visibility:hidden;white-space:nowrap;font-size:100px;line-height:1'
  document.body.append(probe)

  function measure() {
    const scale = Math.max(1, Math.round(probe.offsetWidth) / 100 || 1)
    page.style.setProperty('--hv-text', String(scale))
    page.toggleAttribute('data-narrow', innerWidth / scale < NARROW)
  }
  measure()
  addEventListener('resize', measure)
  new ResizeObserver(measure).observe(probe)
}
