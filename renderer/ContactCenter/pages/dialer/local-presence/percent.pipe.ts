/*
 * Turns a percentage into text, testing for 0 and 100 before any rounding.
 */
import { formatNumber } from '@angular/common';
import { Pipe, type PipeTransform } from '@angular/core';

/** Formats percentages with two decimals, except for 0 and 100. */
@Pipe({ name: 'appPercent' })
export class PercentPipe implements PipeTransform {
  transform(value: number | string): string {
    const percent = typeof value === 'string' ? parseInt(value, 10) : value;
    if (typeof percent !== 'number') throw new Error(`PercentPipe: ${String(value)} not supported`);
    // For example, 45.678 becomes 45.68 and 50 becomes 50.00, while 100 stays 100.
    return percent === 0 || percent === 100
      ? String(percent)
      : formatNumber(percent, 'en-US', '1.2-2');
  }
}
