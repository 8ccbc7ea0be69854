/*
 * Turns raw breakdown values into chart labels, and into icons for employees. `nameValue` picks a
 * reader and a formatter by column type, and looks up users, workgroups, campaigns and business
 * numbers in their stores. The lookups read "loaded" signals on the way, so a computed signal that
 * calls `nameValue` runs again when the data arrives. `isLoading` tells the caller when names
 * aren't ready to be shown yet.
 */
import { inject, Service } from '@angular/core';
import { isGuid } from '@core/utils/guid-utils.model';
import { formatQuarter } from '@core/utils/date-utils.model';
import { formatPhone } from '@core/utils/phone-utils.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { EMPTY_GUID, GENERAL_VOICEMAIL_BOX_ID } from '@data/interactions/request.model';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserIconSize } from '@data/people/user-icon.model';
import type { WorkgroupValue } from '@data/reports/log-cells.model';
import type { ReportColumn } from '@data/reports/report-profile.model';
import { UsersGroupsQuery } from '@data/users-groups/users-groups.query';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { BusinessNumbersLookup } from '../cells/business-numbers-lookup';
import { formatWeekDay, formatWeekPeriod } from '../cells/period-texts.model';
import {
  type CampaignReference,
  readCampaign,
  readMainNumber,
  readTexts,
  readWorkgroup,
} from '../result-value.model';
import type { NameValue } from './report-chart.model';

/**
 * Ids that can appear in an employee column without being a user. These names take precedence over
 * a user's name and a phone number.
 */
const specialEmployees: Partial<Record<string, string>> = {
  [EMPTY_GUID]: 'Auto contact',
  [GENERAL_VOICEMAIL_BOX_ID]: 'General voicemail box',
};

/** Shown instead of a missing value. */
const NOTHING = '―';

/**
 * Converts the values of a breakdown to the names that the chart shows, for example a user's guid
 * to the full name.
 */
@Service()
export class BreakdownNames {
  private readonly businessNumbersLookup = inject(BusinessNumbersLookup);
  private readonly campaignsQuery = inject(CampaignsQuery);
  private readonly usersGroupsQuery = inject(UsersGroupsQuery);
  private readonly usersQuery = inject(UsersQuery);

  // The methods below read these signals, so that the chart is updated when the users, workgroups
  // or campaigns have been loaded. Later changes to a user, workgroup or campaign don't update the
  // chart.
  private readonly areUsersLoaded = this.usersQuery.selectSignal((users) => users.getHasCache());
  private readonly recomputeWhenGroupsLoad = this.usersGroupsQuery.selectSignal((groups) =>
    groups.getHasCache(),
  );
  private readonly recomputeWhenCampaignsLoad = this.campaignsQuery.selectSignal(
    (campaigns) => campaigns.getValue().firstLoad,
  );

  /**
   * Only employees count as loading. The other types show a fallback in the meantime, such as the
   * name stored in the value.
   */
  isLoading = ({ type }: Pick<ReportColumn, 'type'>): boolean =>
    type === 'employee' && !this.areUsersLoaded();

  /**
   * An arrow function, because the chart component passes it on without its object, and a normal
   * method would lose `this`.
   */
  nameValue: NameValue = ({ type }, value) => {
    const { main } = readTexts(value);
    switch (type) {
      case 'employee':
        return this.getEmployeeLabel(main);
      case 'campaign':
      case 'campaignExt':
        return { label: this.getCampaignName(readCampaign(value)) };
      case 'queue':
        return { label: this.getWorkgroupName(readWorkgroup(value)) };
      case 'businessNumber':
        // `||` also skips an empty label or an empty formatted number, so the cell ends up with
        // the dash rather than a blank.
        return {
          label: this.businessNumbersLookup.find(main)?.label || formatPhone(main) || NOTHING,
        };
      case 'weekDay':
        // Only a missing number becomes -1. Day 0 is kept, because `??` doesn't replace 0.
        return { label: formatWeekDay(readMainNumber(value) ?? -1) };
      case 'weekPeriod':
        return { label: formatWeekPeriod(main) };
      case 'quarter':
        return { label: formatQuarter(main) };
      default:
        return { label: main };
    }
  };

  /** `id` is a user's guid, one of the special ids, or a phone number. */
  private getEmployeeLabel(id: string): ReturnType<NameValue> {
    // Reading the signal first makes the chart depend on it even though no user is looked up
    // before the users are loaded.
    const user = this.areUsersLoaded() ? this.usersQuery.getEntity(id) : undefined;
    // A guid isn't formatted as a phone number, so a guid with neither a special name nor a user's
    // name becomes 'No employee'.
    const phone = isGuid(id) ? '' : formatPhone(id);
    const name = specialEmployees[id] ?? (getFullUserName(user) || phone || 'No employee');
    const inputs = { name, imageUrl: user?.avatars?.small_url, size: UserIconSize.Small };
    return { label: name, icon: { component: UserIconComponent, inputs } };
  }

  private getCampaignName({ id, name }: CampaignReference): string {
    this.recomputeWhenCampaignsLoad();
    // Archived campaigns are kept apart from the others, so they need a second lookup.
    const campaign =
      this.campaignsQuery.getEntity(id) ?? this.campaignsQuery.getValue().archived[id];
    // The campaign's current name wins over the name in the report. An id without either name is
    // shown as unknown, except for the empty guid, which gets a dash.
    const knownName = campaign?.name || name;
    if (knownName) return knownName;
    return id === EMPTY_GUID ? NOTHING : 'Unknown campaign';
  }

  private getWorkgroupName({ guid, name }: WorkgroupValue): string {
    this.recomputeWhenGroupsLoad();
    const groups = this.usersGroupsQuery.getAll();
    // A deleted workgroup keeps the name from the report.
    return groups.find((group) => group.guid === guid)?.name ?? name;
  }
}
