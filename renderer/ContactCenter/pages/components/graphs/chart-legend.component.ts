import { NgComponentOutlet } from '@angular/common';
import { booleanAttribute, Component, computed, input, output, type Type } from '@angular/core';
import { IconLabelDirective } from '@ui-kit/buttons/icon-label.directive';
import type { ChartColors } from '@ui-kit/charts/chart-data.model';
import { IconEyeComponent, IconEyeCrossedComponent } from '@ui-kit/icons/icons.component';
import { ScrollableContainerComponent } from '@ui-kit/scroll/scrollable-container.component';
import { TooltipDirective } from '@ui-kit/tooltip/tooltip.directive';

export type LegendEntity = { id: string; label?: string; isEmpty?: boolean; theme: ChartColors };
export type LegendBlock = {
  label?: string;
  icon?: Type<unknown>;
  hidden?: boolean;
  entities: readonly LegendEntity[];
};
/** `target` is the id of a legend entry or the index of a block of entries. */
export type LegendEvent<Target extends string | number> = { target: Target; value: boolean };

/** The legend of a chart board. When the user clicks it, the parent component hides charts. */
@Component({
  selector: 'app-chart-legend',
  imports: [
    IconEyeComponent,
    IconEyeCrossedComponent,
    IconLabelDirective,
    NgComponentOutlet,
    ScrollableContainerComponent,
    TooltipDirective,
  ],
  templateUrl: './chart-legend.component.html',
  styleUrl: './chart-legend.component.scss',
  host: { '[class.widget-view]': '!disableWidgetView()' },
})
export class ChartLegendComponent {
  readonly blocks = input<readonly LegendBlock[]>([]);
  readonly viewonly = input(false, { transform: booleanAttribute });
  readonly loading = input(false, { transform: booleanAttribute });
  readonly disableWidgetView = input(false, { transform: booleanAttribute });

  readonly entityHover = output<LegendEvent<string>>();
  readonly blockHover = output<LegendEvent<number>>();
  readonly blockHidden = output<LegendEvent<number>>();

  protected readonly onlyOneVisibleBlock = computed(
    () => this.blocks().filter(({ hidden }) => !hidden).length === 1,
  );

  protected hoverEntity(block: LegendBlock, target: string, value: boolean): void {
    if (!this.viewonly() && !block.hidden) this.entityHover.emit({ target, value });
  }

  protected hoverBlock(target: number, value: boolean): void {
    if (!this.viewonly() && !this.blocks()[target]?.hidden) this.blockHover.emit({ target, value });
  }

  protected toggleVisibility(target: number): void {
    this.blockHidden.emit({ target, value: !this.blocks()[target]?.hidden });
  }
}
