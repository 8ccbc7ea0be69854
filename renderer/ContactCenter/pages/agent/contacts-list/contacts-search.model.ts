import { getInteractionDisplayName } from '@data/interactions/interaction-rules.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { isPlaceholderId } from '@data/interactions/placeholder-interaction.model';

/** Looks for the text in names, numbers and e-mail addresses. */
export function matchesSearch(text: string): (interaction: Interaction) => boolean {
  const searched = text.toLowerCase();
  const digits = /[a-z]/i.test(text) ? '' : text.replace(/\D/g, '');
  return (interaction) =>
    !isPlaceholderId(interaction.id) &&
    (getInteractionDisplayName(interaction, false).toLowerCase().includes(searched) ||
      !!interaction.channels?.some(
        ({ phone, email }) => email?.includes(searched) || (digits && phone?.includes(digits)),
      ));
}
