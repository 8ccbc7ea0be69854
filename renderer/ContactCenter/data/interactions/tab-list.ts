import { map, merge, type Observable } from 'rxjs';
import type { Interaction } from './interaction.model';
import {
  filterInteractionByTab,
  type InteractionsFilterContext,
  type InteractionsTab,
} from './interactions-tab.model';
import type { InteractionsStore } from './interactions.store';
import { LeavingRows } from './leaving-rows';

type Context = Omit<InteractionsFilterContext, 'activeClientsPhones'>;

/**
 * Decides which interactions a tab shows. The result also depends on current calls, and recently
 * answered rows stay for a moment.
 */
export class TabList {
  private readonly store: Pick<InteractionsStore, 'findConnected'>;
  private readonly tab: InteractionsTab;
  private readonly context: Context;
  private readonly leavingRows = new LeavingRows();
  private connectedNumbers: readonly string[] = [];
  private isOnTab: (interaction: Interaction) => boolean;

  constructor(
    store: Pick<InteractionsStore, 'findConnected'>,
    tab: InteractionsTab,
    context: Context,
  ) {
    this.store = store;
    this.tab = tab;
    this.context = context;
    this.isOnTab = filterInteractionByTab(tab, context);
  }

  /**
   * Emits the interactions that have to be filtered again, because `includes` may return a new
   * result.
   */
  selectAffected(
    connectedNumbers$: Observable<readonly string[]>,
  ): Observable<{ ids: readonly string[] }> {
    const connected$ = connectedNumbers$.pipe(map((numbers) => this.changeConnected(numbers)));
    return merge(connected$, this.leavingRows.gone$);
  }

  /**
   * Returns whether the tab shows the interaction. An answered interaction stays for a few seconds.
   */
  includes(interaction: Interaction, isShown: boolean): boolean {
    if (this.isOnTab(interaction)) {
      this.leavingRows.forget(interaction.id);
      return true;
    }
    return this.tab === 'Unanswered' && isShown && this.leavingRows.shouldStay(interaction.id);
  }

  /** Call this when the user sees the list. From then on, answered rows stay for a few seconds. */
  markSeen(): void {
    this.leavingRows.markSeen();
  }

  /**
   * Returns only people in the old and new calls, because filtering the whole list again is slow.
   */
  private changeConnected(numbers: readonly string[]): { ids: readonly string[] } {
    const parties = this.store.findConnected([...this.connectedNumbers, ...numbers]);
    this.connectedNumbers = numbers;
    this.isOnTab = filterInteractionByTab(this.tab, {
      ...this.context,
      activeClientsPhones: numbers,
    });
    return { ids: parties.map(({ id }) => id) };
  }
}
