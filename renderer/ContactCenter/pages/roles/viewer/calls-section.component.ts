/*
 * Turns a role's call scope and its lists of numbers into what the template shows. The role
 * contains only phone numbers with their type, so they are matched with the loaded business
 * numbers, which have the details to display. The lists are computed signals and follow changes to
 * both the role and the business numbers.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { MatSlideToggle } from '@angular/material/slide-toggle';
import { BusinessNumberItemComponent } from '@data/business-numbers/business-number-item.component';
import { BusinessNumbersQuery } from '@data/business-numbers/business-numbers.query';
import type { MediaAccess, NumbersListKind, Role } from '@data/roles/role.model';
import { CountBadgeComponent } from '@ui-kit/badges/count-badge.component';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconChevronDownComponent } from '@ui-kit/icons/icons.component';
import * as PermissionTexts from '../permissions/permission-texts.model';
import { RoleActionsSectionComponent } from '../permissions/role-actions-section.component';

/** Shows which calls a role can see, and whether the role can play recordings. */
@Component({
  selector: 'app-calls-section',
  imports: [
    BusinessNumberItemComponent,
    CountBadgeComponent,
    IconChevronDownComponent,
    MatSlideToggle,
    RoleActionsSectionComponent,
    TertiaryButtonComponent,
  ],
  templateUrl: './calls-section.component.html',
  styleUrl: './calls-section.component.scss',
})
export class CallsSectionComponent {
  readonly calls = input.required<Role['calls']>();
  readonly media = input.required<MediaAccess[]>();

  /**
   * The empty initial list lets the number lists be computed before the business numbers arrive.
   * They stay empty until then.
   */
  private readonly businessNumbers = toSignal(inject(BusinessNumbersQuery).all$, {
    initialValue: [],
  });

  protected readonly help = PermissionTexts.RoleTooltipConstants.SCOPE;
  protected readonly scope = computed(() => PermissionTexts.CallsScopeLabels[this.calls().scope]);
  /**
   * Depends on the scope alone, so it is true even if none of the role's numbers can be found.
   */
  protected readonly hasNumbers = computed(() => this.calls().scope === 'specificNumbers');
  protected readonly selectedNumbers = computed(() => this.listNumbers('selected'));
  protected readonly formerNumbers = computed(() => this.listNumbers('archive'));
  protected readonly isOpen = signal(false);
  protected readonly isFormerShown = signal(false);

  /**
   * Returns business numbers in their own order, not in the order of the role. A number of the
   * role that isn't among the loaded business numbers is left out.
   */
  private listNumbers(kind: NumbersListKind) {
    const roleNumbers = this.calls().numbers.filter(({ accessType }) => accessType === kind);
    const phoneNumbers = new Set(roleNumbers.map(({ number }) => number));
    return this.businessNumbers().filter(({ number }) => phoneNumbers.has(number));
  }
}
