import ipaddr from 'ipaddr.js'

/** Whom limits by network address count together. One line has 2^64 addresses of IPv6, which all begin alike. */
export function originOf(ip: string): string {
  if (!ipaddr.isValid(ip)) return ip
  const address = ipaddr.process(ip)
  return address instanceof ipaddr.IPv6
    ? ipaddr.IPv6.networkAddressFromCIDR(`${address.toString()}/64`).toString()
    : address.toString()
}
