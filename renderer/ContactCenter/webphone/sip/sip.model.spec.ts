/*
 * Checks that a proxy without a port gets port 443, and that any path or query is dropped.
 */
import { toSocketAddress } from './sip.model';

it.each([
  ['sip.example.com', 'wss://sip.example.com:443'],
  ['sip.example.com:8443', 'wss://sip.example.com:8443'],
  ['sip.example.com:8443/line?token=1', 'wss://sip.example.com:8443'],
])('reaches the proxy %s at %s', (proxy, address) => expect(toSocketAddress(proxy)).toBe(address));
