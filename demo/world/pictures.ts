/** Pictures are drawn here, so that the demo hospital needs no files and shows them under any address. */
const picture = (width: number, height: number, content: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`,
  )}`

const font = `font-family="PingFang SC,Microsoft YaHei,Noto Sans CJK SC,sans-serif"`

const themes = {
  sea: { from: '#d8f1f3', to: '#8fd0d6', ink: '#0e5a66', hill: '#5fb4bd', sun: '#fff6dc' },
  dawn: { from: '#fff0e2', to: '#ffd0b0', ink: '#8a4320', hill: '#f2a77c', sun: '#fff' },
  leaf: { from: '#e9f6e4', to: '#b3dcae', ink: '#2b6132', hill: '#83c283', sun: '#fffbe0' },
  tea: { from: '#f8f1e3', to: '#e6d2ab', ink: '#6a4a1c', hill: '#cfae77', sun: '#fff' },
}

/** A slide for the top of the home screen. */
export function slide(headline: string, line: string, theme: keyof typeof themes) {
  const { from, to, ink, hill, sun } = themes[theme]
  return picture(
    1242,
    498,
    `<linearGradient id="a" x2="1" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>
<path fill="url(#a)" d="M0 0h1242v498H0z"/>
<circle cx="1010" cy="150" r="92" fill="${sun}" opacity=".8"/>
<path fill="${hill}" opacity=".45" d="M520 498q220-250 400-120t322-110v230z"/>
<path fill="${hill}" opacity=".7" d="M640 498q200-130 330-60t272-80v140z"/>
<path fill="#fff" d="M860 250h240v190H860zM930 200h100v50H930z"/>
<path fill="${ink}" opacity=".75" d="M972 208h16v12h12v14h-12v12h-16v-12h-12v-14h12z"/>
<path fill="${to}" d="M885 280h40v36h-40zM960 280h40v36h-40zM1035 280h40v36h-40zM885 345h40v36h-40zM1035 345h40v36h-40zM955 350h50v90h-50z"/>
<g ${font} fill="${ink}"><text x="84" y="230" font-size="68" font-weight="700">${headline}</text>
<text x="86" y="306" font-size="38" opacity=".85">${line}</text></g>`,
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
