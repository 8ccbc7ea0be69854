/** Rejects if the file was changed or deleted after the user had selected it. */
export function readAsDataUrl(file: File): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result)); // "data:image/png;base64,..."
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(file);
  });
}

export async function readAsBase64(file: File): Promise<string> {
  const address = await readAsDataUrl(file);
  return address.slice(address.indexOf(',') + 1);
}
