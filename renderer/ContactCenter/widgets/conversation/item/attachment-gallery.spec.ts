import { mosaicAreas } from './attachment-gallery.model';

it('gives every image one rectangle of the mosaic', () => {
  for (let count = 1; count <= 12; count += 1) {
    const style = document.createElement('div').style;
    // The browser refuses areas that are no rectangles, and rows of different lengths.
    style.gridTemplateAreas = mosaicAreas(count);
    const names = new Set(style.gridTemplateAreas.match(/tile-\d/g));
    expect(names.size).toBe(Math.min(count, 10));
  }
});
