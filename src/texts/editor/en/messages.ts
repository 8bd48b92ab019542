import type french from '../fr/messages'

const texts: Record<keyof typeof french, string> = {
  // Title of every message box
  Avert: 'Warning',

  // Checks of names, formulas and values
  NomInvalide: 'The name is not valid',
  ExisteMemeNom: 'This name has already been given',
  ARemplir: 'Fill this in',
  ErrSyntaxe: 'Syntax error',
  ErrVirgule: 'Write decimals with a point here',
  ErrCalculNonExist: "Warning : the result doesn't exist",
  DeuxSolutions: 'If there are two solutions, choose bounds with only one between them',
  GarderAbsent: 'The created object does not exist at present.\nDo you want to keep it?',
  NbDecMax: 'You must use maxi 12 digits in calculations',
  ch185: 'The equation must depend on the unknown',
  vardlg1: 'Mini value must be inferior to maxi value',
  vardlg2: 'Step value is not valid',
  vardlg3: 'Current value is not valid',
  ErrMinMax: 'Mini value must be inferior to maxi value',
  ErrPas: 'Step must divide maxi value - mini value',
  ErrNonEnt: 'The value must be an integer between -2 147 483 647 and 2 147 483 647',
  ErrMatAleat1: 'Difference between maxi and mini value must be less than 1000',
  nbPtsCourbeMsg: 'Points number must range between 4 and 5000',
  Vide: 'Text is empty',
  TexteLong: 'The text is too long',
  DonneesInvalides: 'Invalide data',
  CellulesVides: 'Empty cells count as 0',
  MilliersLus: 'Commas and points were read as decimal marks: write thousands without them',
  AvertQuad: 'The différence between the maxi and mini value must be a multiple of the step',
  AvertAngInvalide: 'The angle is not valid',
  avRapNul: 'Ratio must not be null',
  avRay: 'Radius must be stricty positive',
  ErrBar: 'Creation impossible. The sum of coefficients est null',
  tagErr: 'This tag is already used',
  ErrSelect: 'At least one item has to be selecte',
  ErrNoMac: 'No macro chosen',
  Incorrect: 'Incorrect value',

  // Messages of the construction tools
  DejaCree: 'Same object was already been created',
  ch6: 'The intersection point(s) already exist',
  ch109: 'Non-secant objects',
  ch41: 'A polygon needs three vertex at least',
  ch42: 'A broken line needs three vertex at least',
  PtIntDlg1: 'The clicked place is not inside',
  OpImp: 'Operation impossible',
  SupLiaisonImp1:
    'The link cannot be suppressed because this object is a final object of construction',
  SupLiaisonImp2:
    'The link cannot be suppressed because positions of this point are used by a point or object locus or by a macro',
  NoObjNum: 'No numerical objetc has been created',
  ErrMAfPtLie: 'Creation impossible : no other point linked to the same object is visible',
  ErrNomInd: 'This point must be named because it is used by a measure or a frame',
  cloneCree: 'The object clone has been created',
  AdImp:
    'Adding this object to the macro is impossible : The object was defined after the macro.\nUse object reclassification',
  SupImp: 'One object at least must remain',
  SolutionImp:
    'Texts, marks and the like cannot be part of a solution: no answer can be compared with them',
  SolutionIsoImp:
    'This solution can only hold segments, polygons and circles given by their center, all of whose points have names',
  SolutionLibre:
    'Whatever pupils draw of this kind will be right, wherever it lies: nothing that they see depends on it',
  AvertRecDeb: 'The object has been reclassed towards beginning of list',
  AvertRecFin: 'Object has been reclassed towards end of list',
  AvertRecImp: "object could'nt be reclassed",
  AvertRecSelMul: 'Action not available : only one object must be selected',
  ErrLongUn:
    "This construction cannot be implemented because the figure doesn't maintain a length unity",
  avertImNoUnit: "Beware: the figure has no unity length.\nIt's width will be the initial width",

  // Messages about constructions
  ErrConst: 'Construction rejected : un of the source objects is not used',
  AvConst1: 'The sources variables chosen as final objects\nare no longer sources objects',
  ImpImposs: 'Implementing this construction is impossible.\nFollowing objects are missing :\n',
  ErrLong:
    "This construction cannot be implemented because the figure doesn't maintain a length unity",
  errRec: 'Invalid recursion parameters',
  errIter: 'Invalid iteration parameters',
  errImpMax: 'This construction is not allowed : more than 250000 objets created',

  // Questions
  ch37: 'One or several dependant objects will also be deleted. Do you confirm deletion ?',
  ch38: 'Deleting this object will also delete the intersection of two objects. Do you confirm deletion ?',
  AvertDirty: 'Current figure has not been saved\nDo you confirm ?',
  Lieuhf: "The locus doesn't seem to be visible\nDo you confimr creation ?",
  HorsFen: 'Created object is outside the window.\nDo you confirm creation ?',
  AvertNonAnnul: 'This action cannot be cancelled.\nDo you confirm ?',
  ch150: 'Do you want this free point source to become a final object ?',

  // Short notices
  ObPunaise: 'Object has been pinned down',
  ObDepunaise: 'Object has been unpinned',
  PtMarque: 'Point has been marked for trace',
  PtDemarque: 'Point has been unmarked for trace',
  AvertTtDep: 'All the pinned down objects have been released',
  AvertNoDep: 'No pinned down object has been found',
  CopyOk: 'Figure has been copied in clipboard',
  CopyKo: 'Copying figure to clipboard failed',
  CopyCanceled: 'Copy canceled',
  ImageConversionError: 'Figure conversion to image failed',
  PictureTooLarge: 'The picture would be too large. Choose a smaller scale.',
  CopyCodeOk: 'The figure code has been copied to clipboard',
  CopyCodeKo: 'Copying figure code to clipboard failed',
  PermanentUrlCopyOk: 'Permanent url copied into clipboard',
  PermanentUrlCopyKo: 'Copying Permanent url to clipboard failed',
  NotDone: 'This could not be done. If the connection is lost, try again later.',
  NotNow: 'Not possible in the figure as it is now',

  // What measures count by
  MesUnite: 'Lengths and areas are measured in units of the x-axis',
  MesUniteVraie: 'To use the units of both axes, calculate with the coordinates of the points.',
  MesDessin: 'This is the angle in the drawing, not in space',
  MesDessinVraie: 'Calculate the true angle from the dimensions of the solid.',

  // Files and figure codes
  Base64Err: 'Base64 code is not valid',
  NomFichierErr: 'File name is not valid',
  UnreadFig: 'The stored figure could not be read',
  ReplaceUnread: 'The stored figure could not be read. Save this one in its place?',
  FichierErr: 'No valid file chosen',
  errInvFile: 'Invalid file',
  VersionErr:
    'This file was created by a newer version of Korvantix\nYou must update Korvantix to get it opened',

  // Saving an exercise
  Resultat: 'Result',
  none: 'No object has been constructed',
  anom: 'The following objects must be named : ',
  aconst: 'Object are missing of type : ',
  res: 'The exercise has been solved and is saved',
  notres: 'The exercise has not been solved and is saved',
  solved: 'The exercise has been solved',
  notSolved: 'The exercise has not been solved yet',
  saved: 'The figure has been saved',
  FileAsked: 'A file is being chosen in another window, which may lie behind this one.',
  NotSaved: 'The figure could not be saved',

  // Messages built from two fragments
  AvertLu1: 'Length ',
  AvertLu2: ' is now unity of the figure',
  nbCelMax1: 'No more than ',
  nbCelMax2: ' cells for such a matrix',
}

export default texts
