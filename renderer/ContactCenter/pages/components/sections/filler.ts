export const fillerSentence = 'Lorem ipsum dolor sit amet, consectetur adipiscing elit.';

/** Contains markup, for components that render it and for those that must not. */
export const formattedSentence =
  '<b>Lorem ipsum</b> dolor <i>sit amet</i>, <span class="demo-red">consectetur adipiscing</span> elit.';
