/** `c` is the client and `a` the agent. Their first names replace {client} and {agent}. */
export type Line = { by: 'c' | 'a'; text: string; picture?: string };

/**
 * Shortens the entries of `dialogues`. Placeholders stay in the text as they are; nothing here
 * replaces them. Without a third argument, `picture` is present but undefined, so test its value
 * rather than whether the key exists.
 */
const line = (by: 'c' | 'a', text: string, picture?: string): Line => ({ by, text, picture });

/**
 * Each inner array is one conversation, in the order of its messages. Either side may open it, the
 * two take turns, and the length runs from a single unanswered request to six messages. Both sides
 * use placeholders: an agent writes "Hi {client}", and a client writes "thank you {agent}!", which
 * becomes "thank you Marcus!" for an agent of that name. Only clients send pictures. The replies
 * mention details that the client's text leaves out, such as the code E4 or the bent fan guard, so
 * change a picture and its reply together.
 */
export const dialogues: Line[][] = [
  [
    line('c', 'Hi, our AC is running but the air is barely cool. Is anyone free today?'),
    line(
      'a',
      'Hi {client}, this is {agent} from Cedar & Finch. I can have a technician there between 3 and 5 this afternoon. Would that work?',
    ),
    line('c', 'Yes please, someone will be home'),
    line('a', 'You are booked. He will text you when he is on his way.'),
  ],
  [
    line(
      'c',
      'The thermostat shows this since last night. Can I reset it myself?',
      'thermostat.png',
    ),
    line(
      'a',
      'Thanks for the picture! E4 means the filter is clogged. Please change it, then hold "Menu" for 10 seconds.',
    ),
    line('c', 'That did it, thank you {agent}!'),
    line('a', 'My pleasure, {client}. Have a good evening!'),
  ],
  [
    line(
      'a',
      'Hi {client}, a reminder of your maintenance visit tomorrow at 9:30. Reply C to confirm or R to move it.',
    ),
    line('c', 'C'),
    line('a', 'Confirmed. See you tomorrow!'),
  ],
  [
    line('c', 'Water is dripping from the heater in the garage', 'water-heater.png'),
    line(
      'a',
      'Please close the blue valve above the tank and switch off its breaker. I am sending our plumber on call, he is about 40 minutes away.',
    ),
    line('c', 'Valve is closed, dripping stopped'),
    line('a', 'Well done. Luis is on his way.'),
    line('c', 'He just left. New valve, all dry. Great service'),
    line('a', 'Glad to hear it. Thank you, {client}!'),
  ],
  [
    line(
      'a',
      'Hi {client}, your estimate for the heat pump is ready: $8,450 installed, with a 10-year warranty. I can walk you through it whenever it suits you.',
    ),
    line('c', 'Thanks. We want to compare with one more offer, will get back to you by Friday'),
    line('a', 'Of course, take your time. The price holds for 30 days.'),
  ],
  [
    line('c', 'Could you send me the invoice from last week again? I can’t find it'),
    line('a', 'Sure, I have just sent it to your e-mail address, {client}.'),
    line('c', 'Got it'),
    line('a', 'Great, have a nice day!'),
  ],
  [
    line('c', 'We are moving on the 28th. What happens to our maintenance plan?'),
    line(
      'a',
      'You can take it along to the new address or hand it to the new owners. Which would you prefer?',
    ),
    line('c', 'Take it along. 4412 Bluebonnet Lane, Round Rock'),
    line('a', 'Done. Your next visit is in October as before.'),
  ],
  [
    line(
      'a',
      'Hi {client}, the part for your furnace has arrived. Is Thursday morning good for you?',
    ),
    line('c', 'Friday would be better'),
    line('a', 'Friday, 8 to 10 it is.'),
  ],
  [
    line('c', 'Is it normal that the outdoor unit is this loud?', 'outdoor-unit.png'),
    line(
      'a',
      'It should hum, not rattle. I can see a bent fan guard on the left. We can straighten it at no charge, you are on our plan.',
    ),
    line('c', 'Perfect, any afternoon next week'),
    line('a', 'Tuesday at 2 pm then. See you, {client}!'),
  ],
  [line('c', 'Please call me back when you can, thanks')],
  [line('c', 'Running 15 minutes late, please ask him to wait')],
  [
    line(
      'a',
      'Thank you for choosing Cedar & Finch, {client}. How did we do today? Reply with 1 to 5.',
    ),
    line('c', '5! Very friendly and on time'),
    line('a', 'Thank you, I will tell the team!'),
  ],
];

/** Sample voicemails. Each sound file is a recording of the text. */
export const voicemails = [
  {
    file: 'no-hot-water.wav',
    durationInSec: 9.5,
    text: 'Hi, this is about our water heater. We have had no hot water since this morning. Could somebody please call me back as soon as possible? Thank you.',
  },
  {
    file: 'move-appointment.wav',
    durationInSec: 9.4,
    text: 'Hello, I have an appointment with you on Thursday, but I need to move it to next week. Any day after three would be fine. Thanks, bye.',
  },
  {
    file: 'invoice-question.wav',
    durationInSec: 9.3,
    text: 'Good morning. I have a question about my last invoice. It lists two filters, but I think we only got one. Please give me a call when you have a moment.',
  },
  {
    file: 'new-system.wav',
    durationInSec: 10.2,
    text: 'Hi there. A neighbor recommended you. We are looking for a new air conditioning system for a house of about two thousand square feet. Please call me back for an estimate.',
  },
];

/**
 * Remarks about a single call, written from the agent's side. They contain no placeholders, so
 * they can be used as they are. If `Dice.pick` draws from this list, its length affects the
 * result: a roll of 0.9 gives index 5 with six entries, but index 6 with seven. Adding a note can
 * therefore change which notes appear elsewhere.
 */
export const callNotes = [
  'Capacitor replaced. Check the noise again in two weeks.',
  'Prefers calls after 5 pm.',
  'Wants a quote for a second unit upstairs.',
  'Gate code 4471, dog in the yard.',
  'Refund of the trip charge approved.',
  'Asked for Luis, he knows the system.',
];

/**
 * Remarks about the client in general rather than about one call, in the style of a contact's
 * `comment`. They name no client, so they don't have to match the contact's name. Keep at least
 * one entry if the list is used with `Dice.pick`, which throws an error for an empty list.
 */
export const contactComments = [
  'On the Gold maintenance plan since 2021.',
  'Two units, one of them in the attic. Needs the long ladder.',
  'Property manager of Lakeview Apartments. Invoices by e-mail only.',
  'Speaks Spanish.',
  'Call before coming, works from home.',
];
