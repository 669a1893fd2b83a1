import { firstText } from '@/global/request/values'
import { plainText, prepareUrl } from '@/global/text/markup'

const networks = {
  facebook: 'https://www.facebook.com/',
  twitter: 'https://twitter.com/',
  instagram: 'https://www.instagram.com/',
}
type NetworkName = keyof typeof networks

/** The address of a member's page in a social network. They may have typed that address, or only their name there. */
export function toNetworkPage(network: NetworkName, typed: unknown): string {
  const text = plainText(firstText(typed))
  // "https://…", "www.…" or "facebook.com/joana", but not "joana" or "joana.reis".
  const isAddress = text.includes('://') || /^www\.|^[^/]+\.[^/]+\//i.test(text)
  return isAddress ? prepareUrl(text) : networks[network] + encodeURI(text.replace(/^[@/]+/, ''))
}
