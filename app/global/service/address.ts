/**
 * An in-app address from its segments. Names and search texts come from members: a slash or a "%" in them must not
 * break the link.
 */
export function toAddress(...segments: unknown[]): string {
  return ['app', ...segments.map(segment => encodeURIComponent(String(segment ?? '')))].join('/')
}
