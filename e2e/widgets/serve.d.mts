/**
 * Resolves once the widgets page is served; `close` also removes its build.
 */
export function serveWidgets(): Promise<{ url: string; close: () => Promise<void> }>
