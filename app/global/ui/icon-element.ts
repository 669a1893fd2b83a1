const style = `
  :host { display: inline-block; width: 1em; height: 1em; contain: strict; fill: currentcolor }
  svg { display: block; width: 100%; height: 100%; stroke: currentcolor }
  .ionicon-fill-none { fill: none }
  .ionicon-stroke-width { stroke-width: 32px }
`
/** One for all icons: a screen may have thousands. Older iPhones know no such thing. */
const sheet = 'replaceSync' in CSSStyleSheet.prototype ? new CSSStyleSheet() : undefined
sheet?.replaceSync(style)

const drawings = new Map<string, DocumentFragment>()

function draw(icon: string): Node {
  let drawing = drawings.get(icon)
  if (!drawing) {
    const template = document.createElement('template')
    template.innerHTML = (sheet ? '' : `<style>${style}</style>`) + icon.slice(icon.indexOf('<svg'))
    drawing = template.content
    drawings.set(icon, drawing)
  }
  return document.importNode(drawing, true)
}

/**
 * Takes the place of the kit's own element, which brings a framework along and draws an icon some time after the row
 * that it stands in. It draws what `ionicons/icons` holds; nothing from outside may come here.
 */
class IconElement extends HTMLElement {
  private readonly root = this.attachShadow({ mode: 'open' })

  constructor() {
    super()
    if (sheet) this.root.adoptedStyleSheets = [sheet]
  }

  set icon(icon: string) {
    this.root.replaceChildren(draw(icon))
  }

  connectedCallback() {
    if (this.hasAttribute('aria-label')) this.setAttribute('role', 'img')
  }
}

// At once: some parts of the kit bring its own element along, and the first one stays.
if (!customElements.get('ion-icon')) customElements.define('ion-icon', IconElement)

/** What the kit's components call before they use an icon. */
export const defineCustomElement = (): void => {}
