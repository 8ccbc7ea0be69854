/*
 * Lets templates shorten a file name or show its extension. Both pipes hand a missing name on to
 * the helper functions, which decide the result.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import { fileExtension, shortenFileName } from '../file-utils.model';

@Pipe({ name: 'fileName' })
export class FileNamePipe implements PipeTransform {
  transform(name: string | null | undefined, maxLength?: number): string {
    return shortenFileName(name, maxLength);
  }
}

@Pipe({ name: 'fileExtension' })
export class FileExtensionPipe implements PipeTransform {
  transform(name: string | null | undefined): string {
    return fileExtension(name);
  }
}
