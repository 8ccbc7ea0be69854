export const fillerSentence = 'Lorem ipsum dolor sit amet, consectetur adipiscing elit.';

/** For what shows markup, and for what must not. */
export const formattedSentence =
  '<b>Lorem ipsum</b> dolor <i>sit amet</i>, <span class="demo-red">consectetur adipiscing</span> elit.';
