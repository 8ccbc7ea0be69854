/*
 * Formats phone numbers for templates, and turns a missing number into an empty text.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { formatPhone } from '../phone-utils.model';

@Pipe({ name: 'phone' })
export class PhonePipe implements PipeTransform {
  transform(value: string | null | undefined): string {
    return value == null ? '' : formatPhone(value);
  }
}
