/*
 * Combines a record list with its creator, the edited campaign and the local presence score into
 * signals for the template. `list` follows the `listId` input, and the creator, the general info
 * and the coverage are derived from it, so they update without any calls when the data changes.
 * Until the data is there, each signal has its own fallback, such as an empty name or null. The
 * component doesn't delete the list but leaves that to the parent.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import { UserDatePipe } from '@data/people/user-date.pipe';
import { UserIconComponent } from '@data/people/user-icon.component';
import { UserIconSize } from '@data/people/user-icon.model';
import { RecordListsQuery } from '@data/record-lists/record-lists.query';
import { getFullUserName } from '@data/users/user-rules.model';
import { UsersQuery } from '@data/users/users.query';
import { TertiaryButtonComponent } from '@ui-kit/buttons/tertiary-button.component';
import { IconTrashComponent } from '@ui-kit/icons/icons.component';
import { ScrollTableDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { formatThousands } from '@ui-kit/text/format-thousands.model';
import { CutTextDirective } from '@ui-kit/tooltip/cut-text.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { CampaignEditorQuery } from '../campaign-editor/state/campaign-editor.query';
import { CampaignEditorService } from '../campaign-editor/state/campaign-editor.service';
import { CampaignEditorStepType } from '../campaign-editor/state/campaign-editor-steps.model';
import { CoverageInfoCellComponent } from '../local-presence/coverage-info-cell.component';
import {
  type CoverageView,
  LOCAL_PRESENCE_COVERAGE_TOOLTIP,
} from '../local-presence/local-presence.model';
import { LocalPresenceStore } from '../local-presence/local-presence.store';

/** Shows the campaign's record list, and how well the campaign's phone numbers cover it. */
@Component({
  selector: 'app-record-list-info',
  imports: [
    CoverageInfoCellComponent,
    CutTextDirective,
    ScrollbarComponent,
    ScrollTableDirective,
    TertiaryButtonComponent,
    TooltipDirective,
    UserDatePipe,
    UserIconComponent,
    IconTrashComponent,
  ],
  templateUrl: './record-list-info.component.html',
  styleUrl: './record-list-info.component.scss',
})
export class RecordListInfoComponent {
  readonly listId = input.required<string>();
  readonly delete = output<string>();

  private readonly campaignEditorService = inject(CampaignEditorService);
  private readonly localPresenceStore = inject(LocalPresenceStore);
  private readonly recordListsQuery = inject(RecordListsQuery);
  /**
   * Undefined until the query emits for the first time, which `coverage` has to take into account.
   */
  private readonly campaign = toSignal(inject(CampaignEditorQuery).selectUpdate());
  /**
   * A required input throws if it is read before it has been set. That is why `listId` is read
   * inside the selector and not directly in the field initializer.
   */
  private readonly list = this.recordListsQuery.selectSignal((lists) =>
    lists.getEntity(this.listId()),
  );

  /**
   * Templates can reach only members of the class, so the imported constants are repeated as
   * fields.
   */
  protected readonly LOCAL_PRESENCE_COVERAGE_TOOLTIP = LOCAL_PRESENCE_COVERAGE_TOOLTIP;
  protected readonly UserIconSize = UserIconSize;
  protected readonly mayEditLists = inject(AutodialerAccessControlService).mayEditLists();
  /**
   * This is the loading state of the whole store, not of this one list.
   */
  protected readonly isLoading = this.recordListsQuery.selectSignal(
    (lists) => lists.getValue().loading,
  );
  /**
   * Undefined while the list or its creator isn't loaded, so the template has to handle a list
   * without a creator. A user without an avatar still gets a name, with `imageUrl` left undefined.
   */
  protected readonly creator = inject(UsersQuery).selectSignal((users) => {
    const user = users.getEntity(this.list()?.createdBy ?? '');
    return user && { name: getFullUserName(user), imageUrl: user.avatars?.default_url };
  });
  /**
   * The fallbacks apply while the list isn't loaded. The current time is then only a placeholder,
   * and `changedAt` takes the list's `created` value as soon as there is one.
   */
  protected readonly info = computed(() => {
    const list = this.list();
    return {
      name: list?.name ?? '',
      changedAt: list?.created ?? new Date(),
      records: formatThousands(list?.validLines),
    };
  });
  /**
   * Null unless the list, the campaign and a valid score are all available, so an outdated or
   * unfinished score is never shown as a result.
   */
  protected readonly coverage = computed((): CoverageView | null => {
    const [list, campaign] = [this.list(), this.campaign()];
    // `valid` is taken out here because it only decides whether there is a view and isn't part of
    // it.
    const { valid, ...score } = this.localPresenceStore.state();
    if (!list || !campaign || !valid) return null;
    // The default covers only undefined, which then counts as having no business numbers.
    const { businessNumbers = [], localPresence } = campaign.generalSettings;
    // `total` counts area codes, not records: `{ 212: 40, 415: 2 }` gives 2. The explicit
    // properties follow `...score`, so they win if the score has one with the same name. An
    // undefined `localPresence` counts as disabled.
    return {
      ...score,
      listId: list.id,
      total: Object.keys(list.areaCodeCounts ?? {}).length,
      campaignName: campaign.name,
      businessNumbers,
      presenceEnabled: localPresence === true,
    };
  });

  /**
   * Opens the same step as the "Manage numbers" button in the coverage warning of
   * `RecordListChoice`, so the two should change together.
   */
  protected goToGeneral(): void {
    this.campaignEditorService.setActiveStep(
      CampaignEditorStepType.general,
      CampaignEditorStepType.lists,
    );
  }
}
