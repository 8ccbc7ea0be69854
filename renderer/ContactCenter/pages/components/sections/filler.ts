export const fillerSentence = 'Lorem ipsum dolor sit amet, consectetur adipiscing elit.';

/** Contains HTML, to test both components that render it and components that must not. */
export const formattedSentence =
  '<b>Lorem ipsum</b> dolor <i>sit amet</i>, <span class="demo-red">consectetur adipiscing</span> elit.';
