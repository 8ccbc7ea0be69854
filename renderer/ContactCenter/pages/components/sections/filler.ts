export const fillerSentence = 'Lorem ipsum dolor sit amet, consectetur adipiscing elit.';

/** Contains HTML, because some components must render tags and others must show them as text. */
export const formattedSentence =
  '<b>Lorem ipsum</b> dolor <i>sit amet</i>, <span class="demo-red">consectetur adipiscing</span> elit.';
