/** What the editor says in a box or a notice: refusals, questions, confirmations. */
const texts = {
  // Title of every message box
  Avert: 'Avertissement',

  // Checks of names, formulas and values
  NomInvalide: 'Ce nom n’est pas valide',
  ExisteMemeNom: 'Ce nom est déjà utilisé',
  ARemplir: 'À remplir',
  ErrSyntaxe: 'Erreur de syntaxe',
  ErrVirgule: 'Ici, les décimales s’écrivent avec un point',
  ErrCalculNonExist: 'Attention : le résultat n’existe pas',
  DeuxSolutions: 'S’il y a deux solutions, choisissez des bornes qui n’en encadrent qu’une',
  GarderAbsent: 'L’objet créé n’existe pas pour l’instant.\nVoulez-vous le garder ?',
  NbDecMax: 'Pas plus de 12 décimales dans un nombre',
  ch185: 'L’équation doit dépendre de l’inconnue',
  vardlg1: 'La valeur minimale doit être inférieure à la valeur maximale',
  vardlg2: 'Le pas n’est pas valide',
  vardlg3: 'La valeur actuelle n’est pas valide',
  ErrMinMax: 'La valeur minimale doit être inférieure à la valeur maximale',
  ErrPas: 'Le pas doit diviser la différence entre les valeurs maximale et minimale',
  ErrNonEnt: 'La valeur doit être un entier compris entre -2 147 483 647 et 2 147 483 647',
  ErrMatAleat1: 'La différence entre les valeurs maximale et minimale doit être inférieure à 1000',
  nbPtsCourbeMsg: 'Le nombre de points doit être compris entre 4 et 5000',
  Vide: 'Le texte est vide',
  TexteLong: 'Le texte est trop long',
  DonneesInvalides: 'Données non valides',
  CellulesVides: 'Les cellules vides comptent pour 0',
  MilliersLus:
    'Les virgules et les points ont été lus comme signes décimaux : écrivez les milliers sans eux',
  AvertQuad: 'La différence entre les valeurs maximale et minimale doit être un multiple du pas',
  AvertAngInvalide: 'L’angle n’est pas valide',
  avRapNul: 'Le rapport ne doit pas être nul',
  avRay: 'Le rayon doit être strictement positif',
  ErrBar: 'Création impossible : la somme des coefficients est nulle',
  tagErr: 'Ce tag est déjà utilisé',
  ErrSelect: 'Il faut choisir au moins un élément',
  ErrNoMac: 'Aucune macro n’est choisie',
  Incorrect: 'Valeur incorrecte',

  // Messages of the construction tools
  DejaCree: 'Cet objet existe déjà',
  ch6: 'Les points d’intersection existent déjà',
  ch109: 'Ces objets ne se coupent pas',
  ch41: 'Un polygone doit avoir au moins trois sommets',
  ch42: 'Une ligne brisée doit avoir au moins trois sommets',
  PtIntDlg1: 'L’endroit cliqué n’est pas à l’intérieur',
  OpImp: 'Opération impossible',
  SupLiaisonImp1:
    'La liaison ne peut pas être supprimée car cet objet est un objet final d’une construction',
  SupLiaisonImp2:
    'La liaison ne peut pas être supprimée car un lieu géométrique, un lieu d’objet ou une macro utilise les positions de ce point',
  NoObjNum: 'Aucun objet numérique n’a été créé',
  ErrMAfPtLie: 'Création impossible : aucun autre point lié au même objet n’est visible',
  ErrNomInd: 'Ce point doit avoir un nom car une mesure ou un repère l’utilise',
  cloneCree: 'Le clone de l’objet a été créé',
  AdImp:
    'Cet objet ne peut pas être ajouté à la macro : il a été défini après elle.\nReclassez d’abord l’objet',
  SupImp: 'Il doit rester au moins un objet',
  SolutionImp:
    'Les textes, les marques et autres ne peuvent pas faire partie d’une solution : aucune réponse ne peut leur être comparée',
  SolutionIsoImp:
    'Cette solution ne peut contenir que des segments, des polygones et des cercles donnés par leur centre, dont les points sont nommés',
  SolutionLibre:
    'Tout ce que les élèves traceront de ce genre sera juste, où que ce soit : rien de ce qu’ils voient n’en dépend',
  AvertRecDeb: 'L’objet a été reclassé vers le début de la liste',
  AvertRecFin: 'L’objet a été reclassé vers la fin de la liste',
  AvertRecImp: 'L’objet n’a pas pu être reclassé',
  AvertRecSelMul: 'Action impossible : un seul objet doit être sélectionné',
  ErrLongUn:
    'Cette construction ne peut pas être appliquée car la figure n’a pas de longueur unité',
  avertImNoUnit:
    'Attention : la figure n’a pas de longueur unité.\nL’image aura sa largeur d’origine',

  // Messages about constructions
  ErrConst: 'Construction refusée : un des objets sources n’est pas utilisé',
  AvConst1: 'Les variables sources choisies comme objets finaux\nne sont plus des objets sources',
  ImpImposs: 'Cette construction ne peut pas être appliquée.\nIl manque les objets suivants :\n',
  ErrLong: 'Cette construction ne peut pas être appliquée car la figure n’a pas de longueur unité',
  errRec: 'Paramètres de récursion non valides',
  errIter: 'Paramètres d’itération non valides',
  errImpMax: 'Cette construction est refusée : plus de 250000 objets seraient créés',

  // Questions
  ch37: 'Un ou plusieurs objets qui dépendent de celui-ci seront supprimés aussi. Confirmez-vous la suppression ?',
  ch38: 'La suppression de cet objet supprimera aussi l’intersection de deux objets. Confirmez-vous la suppression ?',
  AvertDirty: 'La figure actuelle n’a pas été enregistrée.\nVoulez-vous continuer ?',
  Lieuhf: 'La courbe ne semble pas visible.\nConfirmez-vous sa création ?',
  HorsFen: 'L’objet créé est en dehors de la fenêtre.\nConfirmez-vous sa création ?',
  AvertNonAnnul: 'Cette action ne pourra pas être annulée.\nConfirmez-vous ?',
  ch150: 'Voulez-vous que ce point libre, objet source, devienne un objet final ?',

  // Short notices
  ObPunaise: 'L’objet a été punaisé',
  ObDepunaise: 'L’objet a été dépunaisé',
  PtMarque: 'Le point a été marqué pour la trace',
  PtDemarque: 'Le point n’est plus marqué pour la trace',
  AvertTtDep: 'Tous les objets ont été dépunaisés',
  AvertNoDep: 'Aucun objet n’est punaisé',
  CopyOk: 'La figure a été copiée dans le presse-papiers',
  CopyKo: 'La copie de la figure dans le presse-papiers a échoué',
  CopyCanceled: 'Copie annulée',
  ImageConversionError: 'La conversion de la figure en image a échoué',
  PictureTooLarge: 'L’image serait trop grande. Choisissez une échelle plus petite.',
  CopyCodeOk: 'Le code de la figure a été copié dans le presse-papiers',
  CopyCodeKo: 'La copie du code de la figure dans le presse-papiers a échoué',
  PermanentUrlCopyOk: 'L’adresse permanente a été copiée dans le presse-papiers',
  PermanentUrlCopyKo: 'La copie de l’adresse permanente dans le presse-papiers a échoué',
  NotDone: 'Cette action n’a pas abouti. Si la connexion est interrompue, réessayez plus tard.',
  NotNow: 'Impossible dans l’état actuel de la figure',

  // What measures count by
  MesUnite: 'Les longueurs et les aires sont mesurées dans l’unité de l’axe des abscisses',
  MesUniteVraie:
    'Pour tenir compte des unités des deux axes, calculez avec les coordonnées des points.',
  MesDessin: 'C’est l’angle sur le dessin, pas dans l’espace',
  MesDessinVraie: 'Calculez l’angle réel à partir des dimensions du solide.',

  // Files and figure codes
  Base64Err: 'Le code Base64 n’est pas valide',
  NomFichierErr: 'Le nom du fichier n’est pas valide',
  UnreadFig: 'La figure enregistrée n’a pas pu être lue',
  ReplaceUnread: 'La figure enregistrée n’a pas pu être lue. Enregistrer celle-ci à sa place ?',
  FichierErr: 'Aucun fichier valide n’est choisi',
  errInvFile: 'Fichier non valide',
  VersionErr:
    'Ce fichier a été créé par une version plus récente de Korvantix.\nMettez Korvantix à jour pour l’ouvrir',

  // Saving an exercise
  Resultat: 'Résultat',
  none: 'Aucun objet n’a été construit',
  anom: 'Il faut nommer les objets suivants : ',
  aconst: 'Il manque des objets de type : ',
  res: 'L’exercice est résolu et enregistré',
  notres: 'L’exercice n’est pas résolu, il est enregistré',
  solved: 'L’exercice est résolu',
  notSolved: 'L’exercice n’est pas encore résolu',
  saved: 'La figure a été enregistrée',
  FileAsked:
    'Un fichier est en cours de choix dans une autre fenêtre, peut-être cachée par celle-ci.',
  NotSaved: 'La figure n’a pas pu être enregistrée',

  // Messages built from two fragments
  AvertLu1: 'La longueur ',
  AvertLu2: ' est maintenant la longueur unité de la figure',
  nbCelMax1: 'Pas plus de ',
  nbCelMax2: ' cellules pour une telle matrice',
}

export default texts
