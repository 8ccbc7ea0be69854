import { normalizePhone } from '@core/utils/phone-utils.model';

export type SipLinkRequest = {
  number?: string;
  uri?: string;
  webRtcProxy: string;
  telephonyId: string;
  /** For an address that is handed to the platform, not dialled. */
  softphone: boolean;
};
export type SipLink = { number?: string; link: string };

/** Every address that the softphone dials. What people typed must not reach into its other parts. */
export function buildSipLink({
  number,
  uri,
  webRtcProxy,
  telephonyId,
  softphone,
}: SipLinkRequest): SipLink {
  const [name = ''] = uri?.split('@') ?? [];
  if (!number && name === 'sip:echo') {
    return { link: `${name}@widget;address=rtmfp;bvtid=${telephonyId}` };
  }
  const wanted = normalizePhone(number || name.replace('sip:', ''));
  if (!wanted) return { link: '' };
  const host = softphone ? 'softphone;address=rtmfp' : `${webRtcProxy};bvtid=${telephonyId}`;
  return { number: wanted, link: `sip:${wanted}@${host}` };
}
