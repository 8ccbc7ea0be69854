/*
 * Displays the contact data of a campaign session, which is its only input. Name and notes are
 * derived from the session by computed signals, and their sections are left out when there is
 * nothing to show. The section for the numbers is always rendered. Numbers and notes are tracked
 * by index, since they are plain strings and the same text may occur twice.
 */
import { Component, computed, input } from '@angular/core';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { joinFullName } from '@core/utils/text-utils.model';
import { splitCampaignNotes } from '@data/campaigns/campaign-rules.model';
import type { CampaignSession } from '@data/campaigns/campaigns-api.service';
import { TextLinksComponent } from '@ui-kit/text-links/text-links.component';

/** Shows the client's name, phone numbers and notes from the campaign. */
@Component({
  selector: 'app-webphone-campaign-contact',
  imports: [PhonePipe, TextLinksComponent],
  template: `
    @if (name(); as name) {
      <section>
        <h5>Name</h5>
        <p>{{ name }}</p>
      </section>
    }
    <section>
      <h5>Numbers</h5>
      @for (number of session().phoneNumbers; track $index) {
        <p class="number">{{ number | phone }}</p>
      }
    </section>
    @if (notes().length) {
      <section>
        <h5>Comment</h5>
        @for (note of notes(); track $index) {
          <p app-text-links theme="dark" [text]="note"></p>
        }
      </section>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: 16px;
    }
    h5 {
      margin-bottom: 4px;
      color: var(--text-muted);
      font: var(--text-small);
    }
    p {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
    .number {
      font-variant-numeric: tabular-nums;
    }
  `,
})
export class WebphoneCampaignContactComponent {
  readonly session = input.required<CampaignSession>();

  /**
   * An empty result hides the whole name section, heading included.
   */
  protected readonly name = computed(() => {
    const { firstName, lastName, middleName } = this.session();
    // The middle name is the last argument, after the last name.
    return joinFullName(firstName, lastName, middleName);
  });
  /**
   * Each part becomes a paragraph of its own, in which links are handled separately.
   */
  protected readonly notes = computed(() => splitCampaignNotes(this.session().notes));
}
