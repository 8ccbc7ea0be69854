import { type EmergencyAddress } from '../scenario/users.ts';

const states: Record<string, string> = {
  US: `AK AL AP AR AS AZ CA CO CT DC DE FL FM GA GU HI IA ID IL IN KS KY LA MA MD ME MH MI MN MO MP MS MT NC ND NE
    NH NJ NM NV NY OH OK OR PA PR PW RI SC SD TN TX UT VA VI VT WA WI WV WY`,
  CA: 'AB BC LB MB NB NF NS NU NW ON PE QC SK YU',
};

/** Returns why the address provider rejects the address, or null if it accepts the address. */
export function findAddressProblem(address: EmergencyAddress): string | null {
  const { house_number: houseNumber, state_code: state, country } = address;
  if (houseNumber.includes('-')) return `There is no house number ${houseNumber}`;
  const isKnown = states[country]?.split(/\s+/).includes(state);
  return isKnown ? null : `There is no state ${state} in ${country}`;
}
