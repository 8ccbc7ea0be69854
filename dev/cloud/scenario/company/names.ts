/**
 * Supplies first and last names for generated people, such as the users in `staff.ts`. Each text
 * is split at any whitespace, including line breaks, so the lists can be wrapped freely. A space
 * directly inside the backticks would add an empty name.
 */
export const firstNames =
  `Nora Marcus Elena Theo Priya Gavin Lucia Owen Hannah Darius Mei Caleb Sofia Wesley Amara Julian Rosa Felix
  Naomi Trent Ivy Malik Greta Andre Paige Hugo Leila Simon Dana Victor June Omar Celia Reid Tessa Joel Anika
  Bruno Maeve Curtis Yara Dennis Alma Russell Zoe Nathan Iris Leon Carmen Patrick Willa Samuel Opal Grant
  Esther Miguel Faye Howard Lena Isaac Ruth Colin Bianca Everett Joan Rafael Molly Stuart Vera Kenji Edith
  Peter Rhea Alden Sylvia Dominic Clara Wayne Noemi Harold Fiona Ezra Gloria Tobias Nadia Warren Elise Jerome
  Marta Douglas Inez Ronan Beth Calvin Selma Ray Ada Vincent Kira Leonard Pearl Mateo`.split(/\s+/);

/**
 * The 106 entries share no factor with the step of 7 in `createUser`, so that step reaches all of
 * them. With a length divisible by 7, each round would reach only a seventh.
 */
export const lastNames =
  `Whitfield Bell Navarro Lindqvist Raman Prescott Moretti Hale Kimura Okafor Zhang Donovan Reyes Carver Diallo
  Hartley Castillo Brandt Feldman Sutton Winslow Haddad Nilsson Baptiste Monroe Varga Farsi Aldridge Kowalski
  Serrano Ashby Rahman Fontaine Garrity Lowell Pruitt Desai Santoro Keane Barlow Haidari Finch Velasquez Tate
  Ortega Blackwood Stein Mercer Delgado Quinlan Abbott Osei Rourke Lang Petrov Ibarra Sinclair Dunn Sorensen
  Vance Gallo Thornton Ueda Crane Molina Redding Acosta Boyd Chandra Ellison Fuentes Greer Hwang Ingram Jarvis
  Kessler Lachance Mbeki Norwood Oduya Pike Quiroga Rosen Shaw Trujillo Underhill Voss Wexler Yates Zamora
  Ames Birch Cho Drummond Esposito Flynn Goddard Hobbs Iwata Jacobs Kaplan Lund Maddox Nash Oakes Parrish`.split(
    /\s+/,
  );
