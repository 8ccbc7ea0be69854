/*
 * Loads the campaigns, keeps them fresh and prepares them for the table. Creating the component
 * starts a refresh, and each return of focus to the window can start a quiet one; the results
 * arrive through `CampaignsQuery`, whose status also decides between the loading, failed, empty
 * and filled views. The scroll position lives in a separate service, because it has to outlast
 * this component.
 */
import { NgTemplateOutlet, SlicePipe } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  computed,
  inject,
  output,
  Service,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { WINDOW } from '@core/platform/window';
import { AutodialerAccessControlService } from '@data/access/autodialer-access-control.service';
import type { Campaign } from '@data/campaigns/campaign.model';
import { CampaignsQuery } from '@data/campaigns/campaigns.query';
import { CampaignsService } from '@data/campaigns/campaigns.service';
import { ClickGuardDirective } from '@ui-kit/directives/click-guard.directive';
import { EmptyResultsComponent } from '@ui-kit/empty-results/empty-results.component';
import { LoadFailureComponent } from '@ui-kit/empty-results/load-failure.component';
import { RowWindowDirective } from '@ui-kit/scroll/row-window.directive';
import { ScrollbarComponent, type ScrollPlace } from '@ui-kit/scroll/scrollbar.component';
import { ScrollTableDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';
import { exhaustMap, fromEvent } from 'rxjs';
import { scrolledColumns, stickyColumns } from './campaign-columns.model';
import { CampaignInfoCellComponent } from './cells/campaign-info-cell.component';

/**
 * One height applies to all rows and isn't measured, so the rendered rows have to match it.
 */
const ROW_HEIGHT = 64;

/**
 * A later date gives a larger timestamp, so subtracting `a` from `b` is negative when `a` is
 * newer, which sorts `a` first.
 */
const newestFirst = (a: Campaign, b: Campaign) => Date.parse(b.created) - Date.parse(a.created);

/** Remembers the scroll position of the table while another page is open. */
@Service()
export class CampaignsListPlace {
  /**
   * Empty until the user first scrolls. This is a plain property and not a signal, so saving a
   * position doesn't rerun the effect that restores it.
   */
  place: ScrollPlace = {};
}

/** Shows the campaigns in a table that renders only the visible rows. */
@Component({
  selector: 'app-campaigns-list',
  imports: [
    CampaignInfoCellComponent,
    ClickGuardDirective,
    EmptyResultsComponent,
    LoadFailureComponent,
    NgTemplateOutlet,
    RowWindowDirective,
    ScrollbarComponent,
    ScrollTableDirective,
    SlicePipe,
    TooltipDirective,
  ],
  templateUrl: './campaigns-list.component.html',
  styleUrl: './campaigns-list.component.scss',
})
export class CampaignsListComponent {
  readonly create = output();
  readonly edit = output<string>();

  protected readonly campaignsQuery = inject(CampaignsQuery);
  protected readonly mayEditCampaigns = inject(AutodialerAccessControlService).mayEditCampaigns();

  protected readonly stickyColumns = stickyColumns;
  protected readonly scrolledColumns = scrolledColumns;
  protected readonly campaigns = toSignal(this.campaignsQuery.selectAll({ sortBy: newestFirst }), {
    initialValue: [],
  });
  /**
   * Has one entry per campaign, in the same order as `campaigns`: 3 campaigns give [64, 64, 64].
   */
  protected readonly rowHeights = computed(() => this.campaigns().map(() => ROW_HEIGHT));
  private readonly status = this.campaignsQuery.selectSignal((query) => query.getValue());
  protected readonly loadingById = computed(() => this.status().loadingById);
  /**
   * The order of the checks matters. A failed first load takes precedence over `loading`, and
   * "empty" is only reached when nothing is loading, so the user isn't told that there are no
   * campaigns before the answer is known.
   */
  protected readonly state = computed((): 'loading' | 'failed' | 'empty' | 'filled' => {
    const { firstLoad, loading } = this.status();
    if (firstLoad === 'failed') return 'failed';
    if (firstLoad === 'running' || loading) return 'loading';
    return this.campaigns().length > 0 ? 'filled' : 'empty';
  });

  private readonly scrollbar = viewChild(ScrollbarComponent);

  constructor() {
    const campaignsService = inject(CampaignsService);
    // The backend doesn't report changes to campaigns, so the cached list may be outdated.
    void campaignsService.refresh();
    // `exhaustMap` ignores further focus events while a refresh is running, so switching windows
    // quickly doesn't start overlapping requests.
    fromEvent(inject(WINDOW), 'focus')
      .pipe(
        exhaustMap(() => campaignsService.refreshQuietly()),
        takeUntilDestroyed(),
      )
      .subscribe();

    const listPlace = inject(CampaignsListPlace);
    // Runs after rendering, when the scrollbar's elements exist, and again if `viewChild` finds
    // another scrollbar.
    afterRenderEffect((onCleanup) => {
      const scrollbar = this.scrollbar();
      if (!scrollbar) return;
      // Restore the place before subscribing, so that events of the new scrollbar can't overwrite
      // it before it has been read.
      scrollbar.scrollTo(listPlace.place);
      const scrolling = scrollbar.scrolled.subscribe(({ scrollTop, scrollLeft }) => {
        listPlace.place = { top: scrollTop, left: scrollLeft };
      });
      // Runs before the effect repeats and when the component is destroyed, so a replaced
      // scrollbar no longer changes the remembered place.
      onCleanup(() => scrolling.unsubscribe());
    });
  }
}
