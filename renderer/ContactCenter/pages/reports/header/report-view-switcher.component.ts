/*
 * Offers the choice between the table and chart views of a report by giving a generic segmented
 * switch its two options. It holds no state: the parent passes the mode in and has to store the
 * one that is emitted.
 */
import { Component, input, output } from '@angular/core';
import type { ReportMode } from '@data/reports/report.model';
import { IconPieChartComponent, IconTableComponent } from './icons/report-header-icons.component';
import { type Segment, SegmentedSwitchComponent } from './segmented-switch.component';

@Component({
  selector: 'app-report-view-switcher',
  imports: [SegmentedSwitchComponent],
  template: `
    <app-segmented-switch
      aria-label="View"
      [segments]="segments"
      [value]="value() ?? 'table'"
      (valueChange)="valueChange.emit($event)"
    />
  `,
  host: { style: 'display: inline-flex' },
})
export class ReportViewSwitcherComponent {
  /**
   * Null is shown as 'table' by the template, without emitting a change.
   */
  readonly value = input<ReportMode | null>(null);
  readonly valueChange = output<ReportMode>();

  /**
   * The ids are the emitted values, so each must be a valid `ReportMode`.
   */
  protected readonly segments: readonly Segment<ReportMode>[] = [
    { id: 'table', label: 'Table', icon: IconTableComponent },
    { id: 'chart', label: 'Chart', icon: IconPieChartComponent },
  ];
}
