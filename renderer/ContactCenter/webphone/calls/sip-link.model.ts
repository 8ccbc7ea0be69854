import { normalizePhone } from '@core/utils/phone-utils.model';

export type SipLinkRequest = {
  number?: string;
  uri?: string;
  webRtcProxy: string;
  telephonyId: string;
  /**
   * Whether the platform dials the address, for example for a transfer. Otherwise, this softphone
   * dials it.
   */
  softphone: boolean;
};
export type SipLink = { number?: string; link: string };

/** Builds a SIP address. User input can't change the host or the parameters of the address. */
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
  const phoneNumber = normalizePhone(number || name.replace('sip:', ''));
  if (!phoneNumber) return { link: '' };
  const host = softphone ? 'softphone;address=rtmfp' : `${webRtcProxy};bvtid=${telephonyId}`;
  return { number: phoneNumber, link: `sip:${phoneNumber}@${host}` };
}
