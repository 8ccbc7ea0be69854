import { expect, test } from './workbench.ts';

test('a toggled panel fades away before it is gone', async ({ openSection }) => {
  const section = await openSection('animations');
  const panel = section.locator('.stage .demo-panel');
  const toggle = section.getByRole('button', { name: 'Toggle Fade In' });
  await toggle.click();
  await expect(panel).toBeVisible();
  await toggle.click();
  await expect(panel).toHaveClass(/fade-out/);
  await expect(panel).toHaveCount(0);
});
