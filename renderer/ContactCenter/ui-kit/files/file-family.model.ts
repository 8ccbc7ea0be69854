import { fileExtension } from '@core/utils/file-utils.model';

const families = {
  text: ['txt', 'vcf'],
  media: ['mp3', 'mp4', 'wav'],
  document: ['doc', 'docx', 'rtf'],
  table: ['xls', 'xlsx', 'csv'],
  pdf: ['pdf'],
  archive: ['zip', 'rar'],
  image: ['jpg', 'jpeg', 'png', 'bmp', 'gif', 'tif', 'tiff'],
};

/** Returns the kind of a file, which determines the colour of its icon. */
export function findFileFamily(name: string): string {
  const extension = fileExtension(name).trim();
  const family = Object.entries(families).find(([, names]) => names.includes(extension));
  return family?.[0] ?? 'unknown';
}
