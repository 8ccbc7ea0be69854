/*
 * Displays a client from the data that its parent passes in, without loading anything itself. The
 * same `content` template is rendered either alone or as the trigger of a menu, depending on
 * whether `card` returns data for a contact card. When the user follows the link in that card, the
 * component records an analytics event and emits `openClicked`, which leaves the navigation to the
 * parent.
 */
import { booleanAttribute, Component, computed, inject, input, output } from '@angular/core';
import { AnalyticsScreen } from '@core/analytics/analytics-screen';
import { AnalyticsService } from '@core/analytics/analytics.service';
import { PhonePipe } from '@core/utils/pipes/phone.pipe';
import { joinFullName } from '@core/utils/text-utils.model';
import type { Interaction } from '@data/interactions/interaction.model';
import { ContactCardComponent } from '@data/people/contact-card.component';
import type { ContactCardInfo } from '@data/people/contact-card.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { SearchHighlightDirective } from '@ui-kit/search/search-highlight.directive';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { NgTemplateOutlet } from '@angular/common';
import { CellMenuComponent } from './cell-menu.component';

/** Shows a client by name or number. A saved contact also has a card that opens on click. */
@Component({
  selector: 'app-contact-cell-view',
  imports: [
    CellMenuComponent,
    ContactCardComponent,
    CutTextDirective,
    NgTemplateOutlet,
    PhonePipe,
    SearchHighlightDirective,
    UserIconComponent,
  ],
  template: `
    @if (loading()) {
      <span class="skeleton skeleton-animation__light"></span>
    } @else if (card(); as card) {
      <app-cell-menu #menu [details]="details">
        <ng-container [ngTemplateOutlet]="content" />
      </app-cell-menu>
      <ng-template #details>
        <app-contact-card [contact]="card" (goToClick)="handleGoToClick(); menu.close()" />
      </ng-template>
    } @else {
      <ng-container [ngTemplateOutlet]="content" />
    }
    <ng-template #content>
      <span class="contact">
        <app-user-icon size="pre-small" [imageUrl]="contact()?.avatar" [name]="name()" />
        <span class="texts" appCutText>
          @if (name(); as name) {
            <span class="line" appSearchHighlightSubstr [appSearchHighlight]="search()">{{
              name
            }}</span>
            @if (wide()) {
              <span class="second-line" appSearchHighlightSubstr [appSearchHighlight]="search()">{{
                phone() | phone
              }}</span>
            }
          } @else {
            <span class="line" appSearchHighlightSubstr [appSearchHighlight]="search()">{{
              phone() | phone
            }}</span>
          }
        </span>
      </span>
    </ng-template>
  `,
  styleUrl: './contact-cell-view.component.scss',
})
export class ContactCellViewComponent {
  readonly phone = input.required<string>();
  readonly contact = input<Interaction>();
  /**
   * Adds the number as a second line, but only below a name. Without a name, the number is already
   * the first line.
   */
  readonly wide = input(false, { transform: booleanAttribute });
  /**
   * Takes precedence over the contact: the skeleton is shown even if a contact was passed.
   */
  readonly loading = input(false, { transform: booleanAttribute });
  readonly search = input('');
  /**
   * Carries no id, because the parent supplied the contact and knows which one is meant.
   */
  readonly openClicked = output();

  private readonly analyticsService = inject(AnalyticsService);
  private readonly analyticsScreen = inject(AnalyticsScreen);

  /**
   * If this is empty, the template shows the phone number in place of the name.
   */
  protected readonly name = computed(() =>
    joinFullName(this.contact()?.first_name, this.contact()?.last_name),
  );
  /**
   * With null, the content is rendered without a menu, so there is nothing to click.
   */
  protected readonly card = computed((): ContactCardInfo | null => {
    const contact = this.contact();
    // An automatic contact is treated as not saved. Its name and avatar still appear in the cell,
    // but it gets no card.
    if (!contact || contact.isAutomatic) return null;
    const { id, avatar } = contact;
    // The number comes from the report row and not from the contact, so the card shows the number
    // that the row is about.
    return { id, avatar, phone: this.phone(), displayName: this.name() };
  });

  /**
   * The template closes the menu right after this call, so the parent's handler for `openClicked`
   * runs while the menu is still open.
   */
  protected handleGoToClick(): void {
    this.analyticsService.sendEvent('Reports_Action_OpenContact', this.analyticsScreen.value);
    this.openClicked.emit();
  }
}
