/*
 * Maps each campaign mode to the fixed English texts that describe it to the user: a title, a
 * tooltip and a description. The object holds plain data without logic, so a caller picks an entry
 * by its mode and reads the texts directly.
 */
import type { CampaignMode } from '@data/campaigns/campaign.model';

/**
 * The `Record` type makes the compiler demand an entry with all three texts for each
 * `CampaignMode`, so adding a mode to that type requires an entry here as well. Look entries up by
 * key and don't compare titles with modes, because the two can differ: the mode `Automatic` has
 * the title 'Agentless'.
 */
export const modeTexts: Record<
  CampaignMode,
  { title: string; tooltip: string; description: string }
> = {
  Preview: {
    title: 'Preview dialing',
    tooltip:
      'Preview dialing provides agents with a preview of contact information before initiating a call, allowing them to review details like name, phone number, and notes related to the contact. This helps agents make informed decisions and be better prepared for personalized interactions in sales or customer service scenarios.',
    description:
      "Agent is provided with a preview of the contact's information before initiating the call",
  },
  Progressive: {
    title: 'Progressive',
    tooltip:
      'Progressive dialer starts dialing the next number from a pre-set record list immediately after an agent finishes a call. This dialing mode minimizes downtime between calls and connects agents to contacts already on the line.',
    description:
      'The Progressive campaign automatically initiates calls, allowing agents to connect with contacts who are already on the line, making it a more efficient option compared to Preview mode',
  },
  Predictive: {
    title: 'Predictive',
    tooltip:
      'By analyzing factors such as call duration, agent availability, and the likelihood of call success, the Predictive dialer aims to minimize downtime for agents and maximize the time spent on actual conversations. The dialer uses algorithms and statistical models to predict when an agent will be available to take the next call.',
    description:
      'For algorithm-driven mass calling. Ideal for large teams as it increases call efficiency and reduces agent idle time. At the beginning of a campaign, the algorithm collects essential statistics to make accurate predictions before ramping up the call volume',
  },
  Automatic: { title: 'Agentless', tooltip: '', description: '' },
};
