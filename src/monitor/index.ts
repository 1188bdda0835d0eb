// The build makes this the page global VumoMonitor.
export { FrontEndMonitor } from './FrontEndMonitor'
