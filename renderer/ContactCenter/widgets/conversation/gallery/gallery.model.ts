export type GalleryImage = { fileName: string; fileUrl: string; fileSizeBytes?: number };

export const DownloadOption = { This: 'this', All: 'all' } as const;
export type DownloadOption = (typeof DownloadOption)[keyof typeof DownloadOption];

export type GalleryOptions = {
  allowDownload: boolean;
  download?: (option: DownloadOption, index: number) => void;
  /** If set, downloads are disabled, and this text is shown as the reason. */
  downloadError?: string;
};
