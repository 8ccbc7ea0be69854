// Writes one line to the console when this script runs.
console.log('Brevane renderer is loaded (loading)');
