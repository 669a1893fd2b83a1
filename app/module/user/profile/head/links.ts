import { firstText } from '@/global/request/values'
import { plainText, prepareUrl } from '@/global/text/markup'

const networks = {
  facebook: 'https://www.facebook.com/',
  twitter: 'https://twitter.com/',
  instagram: 'https://www.instagram.com/',
}
type NetworkName = keyof typeof networks

/** A member's page in a network, which they name by its address or just by their name there. */
export function toNetworkPage(network: NetworkName, typed: unknown): string {
  const text = plainText(firstText(typed))
  const isAddress = text.includes('://') || /^www\.|^[^/]+\.[^/]+\//i.test(text)
  return isAddress ? prepareUrl(text) : networks[network] + encodeURI(text.replace(/^[@/]+/, ''))
}
