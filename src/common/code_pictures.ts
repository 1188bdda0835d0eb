import { code128, drawingSVG, qrcode } from 'bwip-js/browser'

const picture = (svg: string) => `data:image/svg+xml,${encodeURIComponent(svg)}`

/** Codes for the hospital's readers, drawn here. Load this file with the dialog that shows one. */
export const barCode = (text: string) =>
  picture(code128({ text, bcid: 'code128', height: 16, padding: 4, backgroundcolor: 'ffffff' }, drawingSVG()))
export const qrCode = (text: string) =>
  picture(qrcode({ text, bcid: 'qrcode', padding: 4, backgroundcolor: 'ffffff' }, drawingSVG()))
