import { NgComponentOutlet } from '@angular/common';
import {
  booleanAttribute,
  Component,
  computed,
  type ElementRef,
  input,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { MatMenu, MatMenuContent, MatMenuTrigger } from '@angular/material/menu';
import { PopupBodyDirective } from '@ui-kit/popup/popup-body.directive';
import type {
  ChartBoardData,
  ChartVariant,
  PieChartData,
  StackedChartData,
} from './chart-data.model';
import { ChartTooltipComponent } from './chart-tooltip.component';
import { loadingBars } from './loading-bars.model';
import { PieChartComponent } from './pie-chart.component';
import { StackedBoardComponent } from './stacked-board.component';

/**
 * Shows charts side by side. `focusEntity` highlights a bar and `focusProperty` a series, for
 * example while the user hovers over the name of the series in a legend.
 */
@Component({
  selector: 'app-chart-board',
  imports: [
    ChartTooltipComponent,
    MatMenu,
    MatMenuContent,
    MatMenuTrigger,
    NgComponentOutlet,
    PieChartComponent,
    PopupBodyDirective,
    StackedBoardComponent,
  ],
  templateUrl: './chart-board.component.html',
  styleUrl: './chart-board.component.scss',
  host: {
    '[class.widget-view]': '!disableWidgetView()',
    // Listens on the whole board, because each bar consists of several segments and a label.
    '(mouseover)': 'enterBar($event)',
    '(mouseleave)': 'leaveBar()',
    '(click)': 'openInfo($event)',
  },
})
export class ChartBoardComponent {
  readonly variant = input.required<ChartVariant>();
  readonly data = input<ChartBoardData | null>();
  readonly loading = input(false, { transform: booleanAttribute });
  readonly focusEntity = input<string | null>();
  /** The key of the series to highlight. Takes precedence over `focusEntity`. */
  readonly focusProperty = input<string | null>();
  readonly disableWidgetView = input(false, { transform: booleanAttribute });
  readonly entityTooltip = input<string | null>();

  readonly entityHover = output<{ target: string; value: boolean }>();
  readonly entityClick = output<string>();

  private readonly infoTrigger = viewChild(MatMenuTrigger);
  private readonly infoAnchor = viewChild<ElementRef<HTMLElement>>('anchor');

  protected readonly hovered = signal<{ entity: string; x: number; y: number } | null>(null);
  private infoOpener?: HTMLElement | SVGElement;
  /** The key of the bar whose details popup is open. */
  protected readonly shownInfo = signal<string | null>(null);

  protected readonly rings = computed(() => this.data() as ChartBoardData<PieChartData> | null);
  protected readonly bars = computed(() => this.data() as ChartBoardData<StackedChartData> | null);
  protected readonly loadingBars = loadingBars;
  protected readonly noSlices: PieChartData = new Map();
  protected readonly focus = computed(() =>
    this.focusProperty()
      ? { property: this.focusProperty() }
      : { entity: this.shownInfo() ?? this.focusEntity() ?? this.hovered()?.entity },
  );

  protected enterBar({ target }: Event): void {
    const element = findBar(target);
    const entity = element?.dataset['entity'];
    if (entity === this.hovered()?.entity) return;
    this.leaveBar();
    if (!element || entity === undefined) return;
    const { left, width, top } = element.getBoundingClientRect();
    this.hovered.set({ entity, x: left + width / 2, y: top });
    this.entityHover.emit({ target: entity, value: true });
  }

  protected leaveBar(): void {
    const entity = this.hovered()?.entity;
    if (entity === undefined) return;
    this.hovered.set(null);
    this.entityHover.emit({ target: entity, value: false });
  }

  protected openInfo(event: MouseEvent): void {
    const element = findBar(event.target);
    const entity = element?.dataset['entity'];
    if (!element || entity === undefined) return;
    this.leaveBar();
    this.entityClick.emit(entity);
    const anchor = this.infoAnchor()?.nativeElement;
    if (!anchor) return;
    // A keyboard click has no pointer position, so the popup opens below the bar's label.
    const { left, bottom } = element.getBoundingClientRect();
    const isByPointer = event.detail > 0;
    anchor.style.left = `${isByPointer ? event.clientX : left}px`;
    anchor.style.top = `${isByPointer ? event.clientY : bottom}px`;
    this.infoOpener = element;
    this.shownInfo.set(entity);
    this.infoTrigger()?.openMenu();
  }

  /**
   * If the user opened the details with a bar's label, the label gets the focus back. Bar segments
   * can't be focused.
   */
  protected closeInfo(): void {
    this.shownInfo.set(null);
    if (this.infoOpener instanceof HTMLButtonElement) this.infoOpener.focus();
  }
}

const findBar = (target: EventTarget | null) =>
  target instanceof Element ? target.closest<HTMLElement | SVGElement>('[data-entity]') : null;
