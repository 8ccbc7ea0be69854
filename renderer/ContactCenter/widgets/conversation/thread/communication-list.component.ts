import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  effect,
  inject,
  Injector,
  input,
  linkedSignal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { CommunicationItem } from '@data/communications/communication-item.model';
import { CommunicationsQuery } from '@data/communications/communications.query';
import { CommunicationsService } from '@data/communications/communications.service';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';
import { map, merge, switchMap, takeWhile, timer } from 'rxjs';
import { type CommunicationPart, groupIntoParts } from './communication-days.model';
import { CommunicationPartComponent } from './communication-part.component';

/** Older items are loaded when the user has scrolled this close to the oldest loaded item. */
const LOAD_AHEAD_PX = 200;
const LOAD_PERIOD_MS = 1000;

/**
 * The scrollable list of items in the thread, with the newest at the bottom. Loads older items when
 * the user scrolls up.
 */
@Component({
  selector: 'app-communication-list',
  imports: [CommunicationPartComponent, ScrollbarComponent],
  template: `
    <app-scrollbar beginsAtEnd>
      <div class="items">
        @if (hasFailed()) {
          <p class="failure" role="alert">
            Cannot load data.
            <button type="button" class="secondary" (click)="communicationsService.retry()">
              Try again
            </button>
          </p>
        }
        @for (part of parts(); track part.id) {
          <app-communication-part [part]="part" [selectedRequestGuid]="selectedRequestGuid()" />
        }
      </div>
    </app-scrollbar>
  `,
  styles: `
    :host,
    app-scrollbar {
      display: flex;
      flex: 1;
      flex-direction: column;
      min-height: 0;
    }
    .items {
      display: flex;
      flex-direction: column;
      gap: var(--space-s);
      padding: var(--space-l);
    }
    .failure {
      display: flex;
      align-items: center;
      align-self: center;
      gap: var(--space-m);
      margin: 0;
    }
  `,
})
export class CommunicationListComponent {
  private readonly communicationsQuery = inject(CommunicationsQuery);
  protected readonly communicationsService = inject(CommunicationsService);

  readonly items = input.required<readonly CommunicationItem[]>();
  /** The guid of a call or message. The list scrolls to this item and highlights it. */
  readonly selectedRequestGuid = input<string | null>(null);

  protected readonly parts = linkedSignal<readonly CommunicationItem[], CommunicationPart[]>({
    source: this.items,
    computation: (items, previous) => groupIntoParts(items, previous?.value),
  });
  protected readonly hasFailed = toSignal(
    this.communicationsQuery.selectError().pipe(map((error) => error !== null)),
  );
  private readonly scrollbar = viewChild.required(ScrollbarComponent);
  /**
   * The value of `selectedRequestGuid` once the call or message has been loaded, otherwise null.
   */
  private readonly loadedRequestGuid = computed(() => {
    const guid = this.selectedRequestGuid();
    return this.items().some(({ requestGuid }) => requestGuid === guid) ? guid : null;
  });

  constructor() {
    const [injector, destroyRef] = [inject(Injector), inject(DestroyRef)];
    effect(() => {
      const guid = this.loadedRequestGuid();
      if (guid !== null) afterNextRender(() => this.scrollToRequest(guid), { injector });
    });
    // Calls `load` repeatedly while the user is near the top. A single call could have no effect,
    // because `load` ignores calls for two seconds after the previous load.
    afterNextRender(() => {
      const { scrolled, overflow } = this.scrollbar();
      merge(scrolled, overflow)
        .pipe(
          switchMap(() => timer(0, LOAD_PERIOD_MS).pipe(takeWhile(() => this.needsOlderItems()))),
          takeUntilDestroyed(destroyRef),
        )
        .subscribe(() => this.communicationsService.load());
    });
  }

  scrollToEnd(): void {
    this.scrollbar().scrollTo({ top: 0 });
  }

  private scrollToRequest(guid: string): void {
    const { viewport } = this.scrollbar();
    const item = document.getElementById(guid);
    if (item && viewport.contains(item)) item.scrollIntoView({ block: 'center' });
  }

  private needsOlderItems(): boolean {
    const { scrollHeight, clientHeight, scrollTop } = this.scrollbar().viewport;
    // `scrollTop` is 0 at the bottom, where the list starts, and negative further up.
    const distanceFromBottom = -scrollTop;
    const distanceFromTop = scrollHeight - clientHeight - distanceFromBottom;
    if (distanceFromTop >= LOAD_AHEAD_PX) return false;
    const { activeContact, error, isFull: isHistoryComplete } = this.communicationsQuery.getValue();
    return !!activeContact && !error && !isHistoryComplete;
  }
}
