import { normalizePhone } from '@core/utils/phone-utils.model';

export type SipLinkRequest = {
  number?: string;
  uri?: string;
  webRtcProxy: string;
  telephonyId: string;
  /**
   * True if the platform dials the address on the softphone's behalf, for example for a transfer.
   * False if the softphone dials the address itself.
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
