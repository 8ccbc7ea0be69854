import { mosaicAreas } from './attachment-gallery.model';

it('gives each image a rectangular area of the mosaic', () => {
  for (let count = 1; count <= 12; count += 1) {
    const style = document.createElement('div').style;
    // If an image doesn't cover a rectangle or the rows differ in length, the browser ignores the
    // value.
    style.gridTemplateAreas = mosaicAreas(count);
    const names = new Set(style.gridTemplateAreas.match(/tile-\d/g));
    expect(names.size).toBe(Math.min(count, 10));
  }
});
