/*
 * Creates a self-signed certificate for `localhost` and the hash by which Chromium can be told to
 * accept it.
 */
import { createHash, X509Certificate } from 'node:crypto';
import { generate } from 'selfsigned';

export type Certificate = {
  key: string;
  cert: string;
  /** The value for Chromium's `--ignore-certificate-errors-spki-list` switch. */
  publicKeyHash: string;
};

const LIFETIME_IN_MS = 30 * 24 * 3600_000;
/** The type of a host name in `subjectAltName`. */
const DNS_NAME = 2;

export async function createCertificate(): Promise<Certificate> {
  const { private: key, cert } = await generate([{ name: 'commonName', value: 'localhost' }], {
    keyType: 'ec',
    algorithm: 'sha256',
    notAfterDate: new Date(Date.now() + LIFETIME_IN_MS),
    extensions: [{ name: 'subjectAltName', altNames: [{ type: DNS_NAME, value: 'localhost' }] }],
  });
  // The switch compares hashes of the public key, not of the certificate, so the key is exported
  // as SPKI in DER form and its SHA-256 digest is written in Base64.
  const publicKey = new X509Certificate(cert).publicKey.export({ type: 'spki', format: 'der' });
  return { key, cert, publicKeyHash: createHash('sha256').update(publicKey).digest('base64') };
}
