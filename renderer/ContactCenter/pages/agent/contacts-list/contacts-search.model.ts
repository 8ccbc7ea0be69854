import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { isPlaceholderId } from '@data/interactions/placeholder-interaction.model';

/** Looks for the text in names, numbers and e-mail addresses. */
export function matchesSearch(text: string): (interaction: Interaction) => boolean {
  const searched = text.toLowerCase();
  // A number may be typed with blanks and brackets.
  const digits = /\p{L}/u.test(text) ? '' : text.replace(/\D/g, '');
  return (interaction) => {
    const searchable = getSearchableText(interaction);
    return searchable.includes(searched) || (!!digits && searchable.includes(digits));
  };
}

// Long lists are searched again with every change, and most entries are the same objects then.
const searchableTexts = new WeakMap<Interaction, string>();

function getSearchableText(interaction: Interaction): string {
  let text = searchableTexts.get(interaction);
  if (text === undefined) {
    const { id, channels = [] } = interaction;
    const name = isPlaceholderId(id) ? '' : getInteractionDisplayName(interaction, false);
    const addresses = channels.map(({ phone, email }) => phone ?? email);
    text = [name, ...addresses].join('\n').toLowerCase();
    searchableTexts.set(interaction, text);
  }
  return text;
}
