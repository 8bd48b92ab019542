/*
 * Gives the editor's messages in English, as plain strings under the keys of the French table.
 * Only the type of that table is imported, so the compiler compares the keys and nothing of it
 * remains at run time. en.ts takes the default export and spreads it first, ahead of descriptions,
 * tools and the rest; a key repeated in one of those would hide the message here. A new message
 * therefore starts with a key in the French table, after which the type check fails here until the
 * English text is added.
 */
import type french from '../fr/messages'

/**
 * The compiler checks the keys, not what the sentences say, so numbers in them must be kept in
 * step with the checks by hand. ErrNonEnt names 2,147,483,647, which is 2 to the power 31 less 1,
 * on both sides of zero: -2,147,483,648 is outside, though a signed 32-bit integer could hold it.
 * For ErrPas, a range from 0 to 10 takes a step of 2.5, which fits four times, but not 4, which
 * leaves 2 over. MilliersLus means that 1,000 is read as 1. Texts with an apostrophe, such as
 * Lieuhf, stand in double quotes to need no escape.
 */
const texts: Record<keyof typeof french, string> = {
  // Title of every message box
  Avert: 'Warning',

  // Checks of names, formulas and values
  NomInvalide: 'The name is not valid',
  ExisteMemeNom: 'This name is already in use',
  ARemplir: 'Fill this in',
  ErrSyntaxe: 'Syntax error',
  ErrVirgule: 'Write decimals with a point here',
  ErrCalculNonExist: "Warning: the result doesn't exist",
  DeuxSolutions: 'If there are two solutions, choose bounds with only one between them',
  GarderAbsent: 'The created object does not exist at present.\nDo you want to keep it?',
  NbDecMax: 'Numbers can have at most 12 decimals',
  ch185: 'The equation must depend on the unknown',
  vardlg1: 'The minimum value must be less than the maximum value',
  vardlg2: 'The step is not valid',
  vardlg3: 'The current value is not valid',
  ErrMinMax: 'The minimum value must be less than the maximum value',
  ErrPas: 'The step must divide the difference between the maximum and minimum values',
  ErrNonEnt: 'The value must be an integer between -2,147,483,647 and 2,147,483,647',
  ErrMatAleat1: 'The difference between the maximum and minimum values must be less than 1000',
  nbPtsCourbeMsg: 'The number of points must be between 4 and 5000',
  Vide: 'The text is empty',
  TexteLong: 'The text is too long',
  DonneesInvalides: 'Invalid data',
  CellulesVides: 'Empty cells count as 0',
  MilliersLus: 'Commas and periods were read as decimal marks: write thousands without them',
  AvertQuad: 'The difference between the maximum and minimum values must be a multiple of the step',
  AvertAngInvalide: 'The angle is not valid',
  avRapNul: 'The ratio must not be zero',
  avRay: 'The radius must be strictly positive',
  ErrBar: 'This cannot be created: the sum of the weights is zero',
  tagErr: 'This tag is already used',
  ErrSelect: 'At least one item has to be selected',
  ErrNoMac: 'No macro chosen',
  Incorrect: 'Incorrect value',

  // Messages of the construction tools
  DejaCree: 'The same object has already been created',
  ch6: 'The intersection point(s) already exist',
  ch109: 'These objects do not intersect',
  ch41: 'A polygon needs at least three vertices',
  ch42: 'A polyline needs at least three vertices',
  PtIntDlg1: 'The place you clicked is not inside',
  OpImp: 'This is not possible',
  SupLiaisonImp1:
    'The link cannot be removed because this object is a final object of a construction',
  SupLiaisonImp2:
    'The link cannot be removed because the positions of this point are used by a point or object locus or by a macro',
  NoObjNum: 'No numerical object has been created',
  ErrMAfPtLie: 'This cannot be created: no other point linked to the same object is visible',
  ErrNomInd: 'This point must be named because it is used by a measurement or a frame',
  cloneCree: 'The clone of the object has been created',
  AdImp:
    'This object cannot be added to the macro: it was defined after the macro.\nFirst move it toward the beginning of the list',
  SupImp: 'At least one object must remain',
  SolutionImp:
    'Texts, marks and the like cannot be part of a solution: no answer can be compared with them',
  SolutionIsoImp:
    'This solution can only hold segments, polygons and circles given by their center, all of whose points have names',
  SolutionLibre:
    'Whatever students draw of this kind will be accepted, wherever it lies, because nothing that they see depends on it',
  AvertRecDeb: 'The object has been moved toward the beginning of the list',
  AvertRecFin: 'The object has been moved toward the end of the list',
  AvertRecImp: 'The object could not be moved within the list',
  AvertRecSelMul: 'Action not available: only one object may be selected',
  ErrLongUn: 'This construction cannot be applied because the figure has no unit length',
  avertImNoUnit: 'The figure has no unit length.\nThe picture will have its original width',

  // Messages about constructions
  ErrConst: 'Construction rejected: one of the source objects is not used',
  AvConst1: 'The source variables chosen as final objects\nare no longer source objects',
  ImpImposs: 'This construction cannot be applied.\nThe following objects are missing:\n',
  ErrLong: 'This construction cannot be applied because the figure has no unit length',
  errRec: 'Invalid recursion parameters',
  errIter: 'Invalid iteration parameters',
  errImpMax: 'This construction is not allowed: more than 250000 objects would be created',

  // Questions
  ch37: 'One or more dependent objects will also be deleted. Do you want to go on?',
  ch38: 'Deleting this object will also delete the intersection of two objects. Do you want to go on?',
  AvertDirty: 'The current figure has not been saved.\nDo you want to go on?',
  Lieuhf: "The locus doesn't seem to be visible.\nDo you want to keep it?",
  HorsFen: 'The created object is outside the window.\nDo you want to keep it?',
  AvertNonAnnul: 'This action cannot be undone.\nDo you want to go on?',
  ch150: 'Do you want this free source point to become a final object?',

  // Short notices
  ObPunaise: 'The object has been pinned',
  ObDepunaise: 'The object has been unpinned',
  PtMarque: 'The point has been marked to leave a trace',
  PtDemarque: 'The point no longer leaves a trace',
  AvertTtDep: 'All the pinned objects have been unpinned',
  AvertNoDep: 'No pinned object has been found',
  CopyOk: 'The figure has been copied to the clipboard',
  CopyKo: 'Copying the figure to the clipboard failed',
  CopyCanceled: 'Copy canceled',
  ImageConversionError: 'Converting the figure to a picture failed',
  PictureTooLarge: 'The picture would be too large. Choose a smaller scale.',
  CopyCodeOk: 'The figure code has been copied to the clipboard',
  CopyCodeKo: 'Copying the figure code to the clipboard failed',
  PermanentUrlCopyOk: 'The permanent link has been copied to the clipboard',
  PermanentUrlCopyKo: 'Copying the permanent link to the clipboard failed',
  NotDone: 'This could not be done. If the connection is lost, try again later.',
  NotNow: 'Not possible in the figure as it is now',

  // What measures count by
  MesUnite: 'Lengths and areas are measured in units of the x-axis',
  MesUniteVraie: 'To use the units of both axes, calculate with the coordinates of the points.',
  MesDessin: 'This is the angle in the drawing, not in space',
  MesDessinVraie: 'Calculate the true angle from the dimensions of the solid.',

  // Files and figure codes
  Base64Err: 'The Base64 code is not valid',
  NomFichierErr: 'The file name is not valid',
  UnreadFig: 'The stored figure could not be read',
  ReplaceUnread: 'The stored figure could not be read. Save this one in its place?',
  FichierErr: 'No valid file chosen',
  errInvFile: 'Invalid file',
  VersionErr:
    'This file was created by a newer version of Korvantix.\nYou must update Korvantix to open it',

  // Saving an exercise
  Resultat: 'Result',
  none: 'No object has been constructed',
  anom: 'The following objects must be named: ',
  aconst: 'Objects of these types are missing: ',
  res: 'The exercise has been solved and is saved',
  notres: 'The exercise has not been solved and is saved',
  solved: 'The exercise has been solved',
  notSolved: 'The exercise has not been solved yet',
  saved: 'The figure has been saved',
  FileAsked: 'A file is being chosen in another window, which may lie behind this one.',
  NotSaved: 'The figure could not be saved',

  // Messages built from two fragments
  AvertLu1: 'Length ',
  AvertLu2: ' is now the unit length of the figure',
  nbCelMax1: 'No more than ',
  nbCelMax2: ' cells for such a matrix',
}

/**
 * Spaces at the ends of a text belong to it. "Length " and " is now the unit length of the figure"
 * take a name between them: AB gives "Length AB is now the unit length of the figure". anom,
 * aconst and ImpImposs end open, after a colon, for the objects to follow. res and notres both say
 * that the exercise is saved, while solved and notSolved speak only of the solution, so the pairs
 * can't stand in for each other. Under Questions, yes means going on or keeping the object.
 */
export default texts
