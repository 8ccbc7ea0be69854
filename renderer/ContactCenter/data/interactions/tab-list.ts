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
 * Decides which clients and colleagues a tab shows. The recent tabs also show everyone who is on a
 * call with the user. On the Unanswered tab, answered clients stay visible for a few seconds.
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
   * Emits the ids of interactions for which `shouldShow` may now return a different result, so that
   * the list can filter them again.
   */
  selectAffectedIds(
    connectedNumbers$: Observable<readonly string[]>,
  ): Observable<{ ids: readonly string[] }> {
    const rowsAffectedByCalls$ = connectedNumbers$.pipe(
      map((numbers) => this.updateConnectedNumbers(numbers)),
    );
    return merge(rowsAffectedByCalls$, this.leavingRows.expiredRows$);
  }

  /**
   * Returns whether the tab should show the interaction. Pass as `wasShown` whether the list
   * contains it now. On the Unanswered tab, an answered interaction stays for a few seconds.
   */
  shouldShow(interaction: Interaction, wasShown: boolean): boolean {
    if (this.isOnTab(interaction)) {
      this.leavingRows.forget(interaction.id);
      return true;
    }
    const wasJustAnswered = this.tab === 'Unanswered' && wasShown;
    return wasJustAnswered && this.leavingRows.keepTemporarily(interaction.id);
  }

  /** Call this when the list is visible. Before that, answered clients disappear immediately. */
  markVisible(): void {
    this.leavingRows.markVisible();
  }

  /**
   * Call this when calls have started or ended. Returns the ids of everyone who was or is on a
   * call, so that the list only has to filter these people again.
   */
  private updateConnectedNumbers(numbers: readonly string[]): { ids: readonly string[] } {
    const previousNumbers = this.connectedNumbers;
    const affectedInteractions = this.store.findConnected([...previousNumbers, ...numbers]);
    this.connectedNumbers = numbers;
    this.isOnTab = filterInteractionByTab(this.tab, {
      ...this.context,
      activeClientsPhones: numbers,
    });
    return { ids: affectedInteractions.map(({ id }) => id) };
  }
}
