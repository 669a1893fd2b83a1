const style = `
  :host { display: inline-block; width: 1em; height: 1em; contain: strict; fill: currentcolor }
  svg { display: block; width: 100%; height: 100%; stroke: currentcolor }
  .ionicon-fill-none { fill: none }
  .ionicon-stroke-width { stroke-width: 32px }
`
/**
 * One style sheet for all icons, because a screen may have thousands. Older iPhones can't share one, so each icon gets
 * its own.
 */
const sharedSheet = 'replaceSync' in CSSStyleSheet.prototype ? new CSSStyleSheet() : undefined
sharedSheet?.replaceSync(style)

const drawings = new Map<string, DocumentFragment>()

/** An `icon` is a data URL that ends with the SVG text: "data:image/svg+xml;utf8,<svg …" */
function createSvg(icon: string): Node {
  let drawing = drawings.get(icon)
  if (!drawing) {
    const template = document.createElement('template')
    const ownStyle = sharedSheet ? '' : `<style>${style}</style>`
    // Hidden from screen readers: an icon with a meaning has a label, and others would be read as a picture without a name.
    template.innerHTML = ownStyle + icon.slice(icon.indexOf('<svg')).replace('<svg', '<svg aria-hidden="true"')
    drawing = template.content
    drawings.set(icon, drawing)
  }
  return document.importNode(drawing, true)
}

/**
 * Replaces Ionic's own `<ion-icon>`, which brings a framework of its own, and only shows an icon some time after the row around
 * it. This one inserts the SVG texts of `ionicons/icons` as HTML, so it must never get a text from outside of the app.
 */
class IconElement extends HTMLElement {
  private readonly root = this.attachShadow({ mode: 'open' })

  constructor() {
    super()
    if (sharedSheet) this.root.adoptedStyleSheets = [sharedSheet]
  }

  set icon(icon: string) {
    this.root.replaceChildren(createSvg(icon))
  }

  connectedCallback() {
    if (this.hasAttribute('aria-label')) this.setAttribute('role', 'img')
  }
}

// Defined at once, because some of Ionic's components define the original element, and the first definition counts.
if (!customElements.get('ion-icon')) customElements.define('ion-icon', IconElement)

/** Ionic's components import this, by an alias in `vite.config.ts`, to define the element. That has already happened above. */
export const defineCustomElement = (): void => {}
