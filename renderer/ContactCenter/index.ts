// Writes one line to the console when the module is evaluated.
console.log('Brevane renderer is loaded (main)');
