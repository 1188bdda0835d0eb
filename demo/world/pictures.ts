/** Pictures are drawn here, so that the demo hospital needs no files and shows them under any address. */
export const picture = (width: number, height: number, content: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`,
  )}`

/**
 * Stands inside an opening tag. On a group it holds for all the texts within, so it need not be
 * repeated.
 */
export const font = `font-family="PingFang SC,Microsoft YaHei,Noto Sans CJK SC,sans-serif"`

/**
 * The colours of a slide and the drawing on it. `offer` uses the colours alone.
 */
interface Theme {
  /**
   * The light end of the background, at the upper left.
   */
  from: string
  /**
   * The darker end, at the lower right; scenes also use it for windows and screens.
   */
  to: string
  ink: string
  /**
   * Used twice on a slide, faint for the far hill and nearly solid for the near one, so that one
   * colour gives depth.
   */
  hill: string
  /** What stands on the hills, white and in the theme's own colours. */
  scene: (theme: Theme) => string
}

/**
 * The scenes use the slide's own coordinates, 1242 by 498, and keep to x from 850 on, to the right
 * of where the words begin. Later shapes cover earlier ones, so the white walls come first. The
 * door ends at 350 + 100 = 450, level with the foot of the walls.
 */
const building = ({ to, ink }: Theme) =>
  `<path fill="#fff" d="M860 250h240v200H860zM930 196h100v60H930z"/>
<path fill="${ink}" opacity=".75" d="M972 206h16v12h12v16h-12v12h-16v-12h-12v-16h12z"/>
<path fill="${to}" d="M885 280h40v36h-40zM960 280h40v36h-40zM1035 280h40v36h-40zM885 345h40v36h-40zM1035 345h40v36h-40zM955 350h50v100h-50z"/>`
/**
 * Both bodies stand on y 450. A small gap parts head and shoulders: the larger head ends at 232 +
 * 48 = 280, its body begins at 292.
 */
const family = ({ ink }: Theme) =>
  `<path fill="#fff" d="M850 450v-74q0-84 86-84t86 84v74zM1016 450v-42q0-62 62-62t62 62v42z"/>
<circle cx="936" cy="232" r="48" fill="#fff"/><circle cx="1078" cy="302" r="36" fill="#fff"/>
<path fill="${ink}" opacity=".6" d="M1040 196c-20-22-46 3-23 27l23 21 23-21c23-24-3-49-23-27z"/>`
/**
 * The screen lies 16 inside the case on the left and right. The curve runs from x 928 to 1052,
 * which leaves 12 to each edge of the screen, and ends at the height where it began.
 */
const phone = ({ to, ink }: Theme) =>
  `<rect x="900" y="130" width="180" height="320" rx="28" fill="#fff"/>
<rect x="916" y="166" width="148" height="236" rx="10" fill="${to}"/><circle cx="990" cy="426" r="12" fill="${to}"/>
<path fill="none" stroke="${ink}" stroke-width="8" stroke-linejoin="round" opacity=".75" d="M928 290h30l16-44 30 88 18-44h30"/>`
/**
 * The foot starts at 420, above the bowl's lowest point at 430, so that no gap shows between them.
 */
const tea = ({ ink }: Theme) =>
  `<path fill="#fff" d="M860 300h240q0 130-120 130T860 300zM925 420h110v26H925z"/>
<path fill="none" stroke="#fff" stroke-width="12" stroke-linecap="round" d="M940 270q-22-28 0-56t0-56M1000 270q-22-28 0-56t0-56"/>
<path fill="${ink}" opacity=".5" d="M950 370q0-40 60-40 0 40-60 40z"/>`

/**
 * Has no type of its own, so that `keyof typeof themes` knows the exact names and a wrong one
 * fails to compile. The scenes must be defined above, because this object reads them as soon as
 * the module loads.
 */
const themes = {
  sea: { from: '#d8f1f3', to: '#8fd0d6', ink: '#0e5a66', hill: '#5fb4bd', scene: building },
  dawn: { from: '#fff0e2', to: '#ffd0b0', ink: '#8a4320', hill: '#f2a77c', scene: family },
  leaf: { from: '#e9f6e4', to: '#b3dcae', ink: '#2b6132', hill: '#83c283', scene: phone },
  tea: { from: '#f8f1e3', to: '#e6d2ab', ink: '#6a4a1c', hill: '#cfae77', scene: tea },
}

/** A slide for the top of the home screen. */
export function slide(headline: string, line: string, name: keyof typeof themes) {
  // Here the compiler checks that every theme has what a scene needs.
  const theme: Theme = themes[name]
  const { from, to, ink, hill, scene } = theme
  // Painted from back to front: sky, sun, far hill, scene, near hill, words. With the scene after
  // the near hill, its foot would no longer be hidden where the two meet.
  return picture(
    1242,
    498,
    `<linearGradient id="a" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>
<path fill="url(#a)" d="M0 0h1242v498H0z"/>
<circle cx="1150" cy="90" r="54" fill="#fff" opacity=".6"/>
<path fill="${hill}" opacity=".45" d="M520 498q220-250 400-120t322-110v230z"/>
${scene(theme)}
<path fill="${hill}" opacity=".9" d="M640 498q200-90 330-50t272-40v90z"/>
<g ${font} fill="${ink}"><text x="84" y="230" font-size="68" font-weight="700">${headline}</text>
<text x="86" y="306" font-size="38">${line}</text></g>`,
  )
}

/** A round sign with a cross in the hospital's colour. */
export const hospitalLogo = (name: string, colour: string) =>
  picture(
    96,
    96,
    `<title>${name}</title><circle cx="48" cy="48" r="48" fill="${colour}"/>
<path fill="#fff" d="M40 22h16v18h18v16H56v18H40V56H22V40h18z"/>`,
  )

/** A small square picture that floats over a screen. */
export function offer(name: string, theme: keyof typeof themes) {
  // The disc of radius 70 on the one of 80 leaves a ring of 10 in the darker colour.
  const { from, to, ink } = themes[theme]
  return picture(
    160,
    160,
    `<circle cx="80" cy="80" r="80" fill="${to}"/><circle cx="80" cy="80" r="70" fill="${from}"/>
<path fill="${ink}" d="M64 34h32v10h18v46H46V44h18zm8 8v2h16v-2z"/><path fill="${from}" d="M75 52h10v10h10v10H85v10H75V72H65V62h10z"/>
<text x="80" y="118" ${font} fill="${ink}" font-size="26" font-weight="700" text-anchor="middle">${name}</text>`,
  )
}

/** A card with its number marked, to show where that stands. */
export const cardPicture = (name: string, number: string) =>
  picture(
    480,
    300,
    `<rect width="480" height="300" rx="20" fill="#d8f1f3"/><path fill="#8fd0d6" d="M0 210q120-60 240 0t240 0v70q0 20-20 20H20q-20 0-20-20z"/>
<g ${font} fill="#0e5a66"><text x="32" y="62" font-size="34" font-weight="700">${name}</text>
<text x="48" y="161" font-size="34" letter-spacing="2">${number}</text></g>
<rect x="32" y="116" width="340" height="66" rx="10" fill="none" stroke="#c62f2f" stroke-width="5"/>`,
  )
