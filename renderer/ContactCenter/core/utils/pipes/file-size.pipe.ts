/*
 * Formats a number of bytes for templates, and treats a missing size as 0.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { formatFileSize } from '../file-utils.model';

@Pipe({ name: 'fileSize' })
export class FileSizePipe implements PipeTransform {
  transform(bytes: number | null | undefined): string {
    return formatFileSize(bytes ?? 0);
  }
}
