import { normalizePhone } from '@core/utils/phone-utils.model';

export type SipLinkRequest = {
  number?: string;
  uri?: string;
  webRtcProxy: string;
  telephonyId: string;
  /** True for an address that is sent to the platform in a command, and false for one that is dialled. */
  softphone: boolean;
};
export type SipLink = { number?: string; link: string };

/** Builds a SIP address. Text that the user typed can't change its host or parameters. */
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
