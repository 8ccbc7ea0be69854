/*
 * Shows a table larger than its scroll box, with the header row and the first column held in view
 * while the rest moves. The cells are computed from the row number and the column index.
 */
import { Component } from '@angular/core';
import { ScrollTableDirective } from '@ui-kit/scroll/scroll-edges.directive';
import { ScrollbarComponent } from '@ui-kit/scroll/scrollbar.component';

/**
 * Header cells lie above body cells, and the corner cell above both, because it is pinned in two
 * directions. In row 3 the first cell reads 'Agent 3' and the Answered cell, at index 2, shows 3 *
 * 7 + 2 = 23.
 */
@Component({
  selector: 'app-scroll-table-demo',
  imports: [ScrollbarComponent, ScrollTableDirective],
  template: `
    <h2>Scrolling table</h2>
    <app-scrollbar appScrollTable>
      <table>
        <thead>
          <tr>
            @for (column of columns; track column) {
              <th>{{ column }}</th>
            }
          </tr>
        </thead>
        <tbody>
          @for (row of rows; track row) {
            <tr>
              @for (column of columns; track column) {
                <td>{{ $first ? 'Agent ' + row : row * 7 + $index }}</td>
              }
            </tr>
          }
        </tbody>
      </table>
    </app-scrollbar>
  `,
  styles: `
    app-scrollbar {
      width: 480px;
      height: 240px;
    }
    table {
      border-spacing: 0;
    }
    th,
    td {
      min-width: 120px;
      height: 32px;
      padding: 0 16px;
      background: var(--surface);
      text-align: left;
    }
    th {
      position: sticky;
      z-index: 1;
      top: 0;
    }
    :is(th, td):first-child {
      position: sticky;
      left: 0;
    }
    th:first-child {
      z-index: 2;
    }
  `,
})
export class ScrollTableDemoComponent {
  protected readonly columns = ['Agent', 'Calls', 'Answered', 'Missed', 'Messages', 'Talk time'];
  /**
   * The index starts at 0, so adding 1 gives the numbers 1 to 20, which are also distinct track
   * keys.
   */
  protected readonly rows = Array.from({ length: 20 }, (_, index) => index + 1);
}
