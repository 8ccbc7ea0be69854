/*
 * Drags three files in turn onto one drop zone and checks that each arrives under its name. The
 * drags share one page, so the second and third also show that the zone still works after an
 * earlier drop.
 */
import { dragFile } from './controls.ts';
import { expect, test } from './workbench.ts';

test('a drop zone receives each file, however the user moves it before the drop', async ({
  openSection,
}) => {
  const section = await openSection('files');
  const zone = section.locator('app-file-drop-zone');
  const text = zone.getByText('Drop a file here');
  const [firstLine, lastLine] = [zone.locator('p').first(), zone.locator('p').last()];
  const toFile = (name: string) => ({ name, buffer: Buffer.from('First Name') });

  const shortDrag = await dragFile(text, toFile('short.csv'));
  await shortDrag.drop();
  await expect(zone).toContainText('short.csv');
  await expect(text).toBeVisible();

  const longDrag = await dragFile(zone, toFile('long.csv'));
  // Both paragraphs lie inside the zone, so these moves cross from one child to another without
  // leaving it, and the release text must survive them.
  for (const target of [firstLine, lastLine, firstLine]) await longDrag.moveTo(target);
  await expect(zone).toContainText('Release the file');
  await longDrag.drop();
  await expect(zone).toContainText('long.csv');

  const returningDrag = await dragFile(zone, toFile('returning.csv'));
  await returningDrag.moveTo(firstLine);
  // Leaving for the heading must bring the hint back, and returning must still allow a drop.
  await returningDrag.moveTo(section.getByRole('heading'));
  await expect(text).toBeVisible();
  await returningDrag.moveTo(lastLine);
  await expect(zone).toContainText('Release the file');
  await returningDrag.drop();
  await expect(zone).toContainText('returning.csv');
});
