/*
 * Holds the German wording of the editor's messages as one flat table from key to text, with no
 * logic of its own. The French table serves only as a type: its keys decide which entries must
 * stand here, and the import is erased before the program runs, so it loads no French text. de.ts
 * spreads this table before six others, so a key that one of those also had would take its text
 * from there. Keys therefore stay as they are in French, however odd, and only the values are
 * translated.
 */
import type french from '../fr/messages'

/**
 * Record asks for a string under every French key and the literal may add no others, so leaving
 * out or misspelling ch6 stops the type check. The wording itself goes unchecked, and limits are
 * written out in it. ErrMatAleat1 wants a difference below 1000: 0 and 999 pass, 0 and 1000 don't.
 * errImpMax speaks of more than 250000 objects, so exactly 250000 is still allowed. Whoever
 * changes such a limit in the checks has to change the sentence by hand in each language. As
 * MilliersLus warns, 1.000 is read as 1, not as a thousand.
 */
const texts: Record<keyof typeof french, string> = {
  // Title of every message box
  Avert: 'Hinweis',

  // Checks of names, formulas and values
  NomInvalide: 'Der Name ist nicht gültig',
  ExisteMemeNom: 'Dieser Name wird schon verwendet',
  ARemplir: 'Bitte ausfüllen',
  ErrSyntaxe: 'Syntaxfehler',
  ErrVirgule: 'Hier werden Dezimalzahlen mit Punkt geschrieben',
  ErrCalculNonExist: 'Achtung: Das Ergebnis existiert nicht',
  DeuxSolutions: 'Gibt es zwei Lösungen, wählen Sie Grenzen, zwischen denen nur eine liegt',
  GarderAbsent: 'Das erzeugte Objekt existiert zurzeit nicht.\nMöchten Sie es behalten?',
  NbDecMax: 'Höchstens 12 Nachkommastellen in einer Zahl',
  ch185: 'Die Gleichung muss von der Unbekannten abhängen',
  vardlg1: 'Der kleinste Wert muss kleiner sein als der größte',
  vardlg2: 'Die Schrittweite ist nicht gültig',
  vardlg3: 'Der aktuelle Wert ist nicht gültig',
  ErrMinMax: 'Der kleinste Wert muss kleiner sein als der größte',
  ErrPas: 'Die Schrittweite muss die Differenz von größtem und kleinstem Wert teilen',
  ErrNonEnt: 'Der Wert muss eine ganze Zahl zwischen -2 147 483 647 und 2 147 483 647 sein',
  ErrMatAleat1: 'Größter und kleinster Wert müssen sich um weniger als 1000 unterscheiden',
  nbPtsCourbeMsg: 'Die Anzahl der Punkte muss zwischen 4 und 5000 liegen',
  Vide: 'Der Text ist leer',
  TexteLong: 'Der Text ist zu lang',
  DonneesInvalides: 'Ungültige Daten',
  CellulesVides: 'Leere Zellen zählen als 0',
  MilliersLus:
    'Kommas und Punkte wurden als Dezimalzeichen gelesen: Schreiben Sie Tausender ohne sie',
  AvertQuad:
    'Die Differenz von größtem und kleinstem Wert muss ein Vielfaches der Schrittweite sein',
  AvertAngInvalide: 'Der Winkel ist nicht gültig',
  avRapNul: 'Der Faktor darf nicht 0 sein',
  avRay: 'Der Radius muss größer als 0 sein',
  ErrBar: 'Nicht möglich: Die Summe der Gewichte ist 0',
  tagErr: 'Diese Kennung wird schon verwendet',
  ErrSelect: 'Mindestens ein Eintrag muss gewählt sein',
  ErrNoMac: 'Es ist kein Makro gewählt',
  Incorrect: 'Unzulässiger Wert',

  // Messages of the construction tools
  DejaCree: 'Dieses Objekt gibt es schon',
  ch6: 'Die Schnittpunkte gibt es schon',
  ch109: 'Diese Objekte schneiden sich nicht',
  ch41: 'Ein Vieleck braucht mindestens drei Ecken',
  ch42: 'Ein Streckenzug braucht mindestens drei Punkte',
  PtIntDlg1: 'Die angeklickte Stelle liegt nicht im Inneren',
  OpImp: 'Das ist nicht möglich',
  SupLiaisonImp1:
    'Die Bindung lässt sich nicht lösen, weil dieses Objekt ein Zielobjekt einer Konstruktion ist',
  SupLiaisonImp2:
    'Die Bindung lässt sich nicht lösen, weil eine Ortslinie, ein Objektort oder ein Makro die Lagen dieses Punktes verwendet',
  NoObjNum: 'Es wurde noch kein Zahlenobjekt erstellt',
  ErrMAfPtLie:
    'Nicht möglich: Es ist kein weiterer Punkt sichtbar, der an dasselbe Objekt gebunden ist',
  ErrNomInd:
    'Dieser Punkt braucht einen Namen, weil ein Messwert oder ein Koordinatensystem ihn verwendet',
  cloneCree: 'Der Klon des Objekts ist erstellt',
  AdImp:
    'Dieses Objekt lässt sich dem Makro nicht hinzufügen: Es wurde nach dem Makro definiert.\nRücken Sie es zuerst zum Anfang des Protokolls',
  SupImp: 'Mindestens ein Objekt muss bleiben',
  SolutionImp:
    'Texte, Markierungen und Ähnliches können nicht zu einer Lösung gehören: Keine Antwort lässt sich mit ihnen vergleichen',
  SolutionIsoImp:
    'Diese Lösung kann nur Strecken, Vielecke und durch ihren Mittelpunkt gegebene Kreise enthalten, deren Punkte Namen haben',
  SolutionLibre:
    'Alles, was Lernende von dieser Art zeichnen, ist dann richtig, wo immer es liegt: Nichts, was sie sehen, hängt davon ab',
  AvertRecDeb: 'Das Objekt wurde zum Anfang des Protokolls gerückt',
  AvertRecFin: 'Das Objekt wurde zum Ende des Protokolls gerückt',
  AvertRecImp: 'Das Objekt ließ sich im Protokoll nicht verschieben',
  AvertRecSelMul: 'Nicht möglich: Nur ein Objekt darf ausgewählt sein',
  ErrLongUn: 'Diese Konstruktion lässt sich nicht anwenden, weil die Figur keine Längeneinheit hat',
  avertImNoUnit:
    'Achtung: Die Figur hat keine Längeneinheit.\nDas Bild behält seine ursprüngliche Breite',

  // Messages about constructions
  ErrConst: 'Konstruktion abgelehnt: Eines der Ausgangsobjekte wird nicht verwendet',
  AvConst1:
    'Ausgangsvariablen, die als Zielobjekte gewählt wurden,\nsind keine Ausgangsobjekte mehr',
  ImpImposs: 'Diese Konstruktion lässt sich nicht anwenden.\nEs fehlen folgende Objekte:\n',
  ErrLong: 'Diese Konstruktion lässt sich nicht anwenden, weil die Figur keine Längeneinheit hat',
  errRec: 'Ungültige Angaben zur Rekursion',
  errIter: 'Ungültige Angaben zur Iteration',
  errImpMax: 'Diese Konstruktion ist nicht erlaubt: Sie würde mehr als 250000 Objekte erzeugen',

  // Questions
  ch37: 'Ein oder mehrere Objekte, die von diesem abhängen, werden auch gelöscht. Wirklich löschen?',
  ch38: 'Mit diesem Objekt werden auch die Schnittpunkte zweier Objekte gelöscht. Wirklich löschen?',
  AvertDirty: 'Die aktuelle Figur ist nicht gespeichert.\nMöchten Sie trotzdem fortfahren?',
  Lieuhf: 'Die Kurve scheint nicht sichtbar zu sein.\nSoll sie trotzdem erstellt werden?',
  HorsFen: 'Das neue Objekt liegt außerhalb des Fensters.\nSoll es trotzdem erstellt werden?',
  AvertNonAnnul:
    'Dieser Schritt lässt sich nicht rückgängig machen.\nMöchten Sie trotzdem fortfahren?',
  ch150: 'Dieser freie Punkt ist ein Ausgangsobjekt. Soll er zum Zielobjekt werden?',

  // Short notices
  ObPunaise: 'Das Objekt ist angeheftet',
  ObDepunaise: 'Das Objekt ist nicht mehr angeheftet',
  PtMarque: 'Der Punkt zeichnet jetzt eine Spur',
  PtDemarque: 'Der Punkt zeichnet keine Spur mehr',
  AvertTtDep: 'Alle angehefteten Objekte sind gelöst',
  AvertNoDep: 'Es ist kein Objekt angeheftet',
  CopyOk: 'Die Figur wurde in die Zwischenablage kopiert',
  CopyKo: 'Die Figur ließ sich nicht in die Zwischenablage kopieren',
  CopyCanceled: 'Kopieren abgebrochen',
  ImageConversionError: 'Die Figur ließ sich nicht in ein Bild umwandeln',
  PictureTooLarge: 'Das Bild würde zu groß. Wählen Sie einen kleineren Maßstab.',
  CopyCodeOk: 'Der Code der Figur wurde in die Zwischenablage kopiert',
  CopyCodeKo: 'Der Code der Figur ließ sich nicht in die Zwischenablage kopieren',
  PermanentUrlCopyOk: 'Die dauerhafte Adresse wurde in die Zwischenablage kopiert',
  PermanentUrlCopyKo: 'Die dauerhafte Adresse ließ sich nicht in die Zwischenablage kopieren',
  NotDone:
    'Das ließ sich nicht ausführen. Falls die Verbindung unterbrochen ist, versuchen Sie es später noch einmal.',
  NotNow: 'Mit der Figur, wie sie jetzt ist, nicht möglich',

  // What measures count by
  MesUnite: 'Längen und Flächen werden in Einheiten der x-Achse gemessen',
  MesUniteVraie:
    'Um die Einheiten beider Achsen zu berücksichtigen, rechnen Sie mit den Koordinaten der Punkte.',
  MesDessin: 'Das ist der Winkel in der Zeichnung, nicht im Raum',
  MesDessinVraie: 'Berechnen Sie den wahren Winkel aus den Maßen des Körpers.',

  // Files and figure codes
  Base64Err: 'Der Base64-Code ist nicht gültig',
  NomFichierErr: 'Der Dateiname ist nicht gültig',
  UnreadFig: 'Die gespeicherte Figur konnte nicht gelesen werden',
  ReplaceUnread:
    'Die gespeicherte Figur konnte nicht gelesen werden. Soll die jetzige an ihrer Stelle gespeichert werden?',
  FichierErr: 'Es ist keine gültige Datei gewählt',
  errInvFile: 'Ungültige Datei',
  VersionErr:
    'Diese Datei stammt aus einer neueren Version von Korvantix.\nAktualisieren Sie Korvantix, um sie zu öffnen',

  // Saving an exercise
  Resultat: 'Ergebnis',
  none: 'Es wurde noch kein Objekt konstruiert',
  anom: 'Folgende Objekte brauchen einen Namen: ',
  aconst: 'Es fehlen Objekte dieser Art: ',
  res: 'Die Aufgabe ist gelöst und gespeichert',
  notres: 'Die Aufgabe ist noch nicht gelöst, aber gespeichert',
  solved: 'Die Aufgabe ist gelöst',
  notSolved: 'Die Aufgabe ist noch nicht gelöst',
  saved: 'Die Figur ist gespeichert',
  FileAsked:
    'In einem anderen Fenster wird gerade eine Datei ausgewählt. Vielleicht liegt es hinter diesem.',
  NotSaved: 'Die Figur konnte nicht gespeichert werden',

  // Messages built from two fragments
  AvertLu1: 'Die Länge ',
  AvertLu2: ' ist jetzt die Längeneinheit der Figur',
  nbCelMax1: 'Nicht mehr als ',
  nbCelMax2: ' Einträge in einer solchen Matrix',
}

/**
 * The edges of some texts matter. With 20 put between them, nbCelMax1 and nbCelMax2 give "Nicht
 * mehr als 20 Einträge in einer solchen Matrix"; without their inner spaces the words would run
 * together. anom and aconst end in a colon and a space, ImpImposs in a colon and a line break,
 * which leaves room for a list. The texts under Questions are worded so that yes goes ahead: ch37
 * deletes, HorsFen creates. One turned round would reverse what the reader's answer means.
 */
export default texts
