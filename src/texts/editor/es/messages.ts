/*
 * Supplies the Spanish messages of the editor: one constant object, keyed like the French one and
 * read by es.ts, which spreads it into the full set of Spanish texts. The French import is a type
 * alone and leaves no trace in the running program, so a text missing here would not fall back to
 * French; the type check is what keeps the table whole. Since es.ts spreads six more tables after
 * this one, a new key must not also occur in them, or its message would be replaced without an
 * error.
 */
import type french from '../fr/messages'

/**
 * Some entries share their wording but not their key: vardlg1 and ErrMinMax both ask for a minimum
 * below the maximum, and ErrLongUn and ErrLong end in the same reason, the absent unit length. A
 * change of wording in one belongs in the other too. The bounds are strict where the sentence says
 * so: a minimum of 5 with a maximum of 5 is refused, and avRay excludes 0, while avRapNul excludes
 * only 0 and so lets a ratio of -2 stand. These limits are plain text, which no type compares with
 * the checks.
 */
const texts: Record<keyof typeof french, string> = {
  // Title of every message box
  Avert: 'Aviso',

  // Checks of names, formulas and values
  NomInvalide: 'El nombre no es válido',
  ExisteMemeNom: 'Este nombre ya se utiliza',
  ARemplir: 'Rellene este campo',
  ErrSyntaxe: 'Error de sintaxis',
  ErrVirgule: 'Aquí los decimales se escriben con punto',
  ErrCalculNonExist: 'Atención: el resultado no existe',
  DeuxSolutions: 'Si hay dos soluciones, elija extremos entre los que solo haya una',
  GarderAbsent: 'El objeto creado no existe por ahora.\n¿Desea conservarlo?',
  NbDecMax: 'No más de 12 decimales en un número',
  ch185: 'La ecuación debe depender de la incógnita',
  vardlg1: 'El valor mínimo debe ser menor que el valor máximo',
  vardlg2: 'El paso no es válido',
  vardlg3: 'El valor actual no es válido',
  ErrMinMax: 'El valor mínimo debe ser menor que el valor máximo',
  ErrPas: 'El paso debe dividir la diferencia entre el valor máximo y el mínimo',
  ErrNonEnt: 'El valor debe ser un entero entre -2 147 483 647 y 2 147 483 647',
  ErrMatAleat1: 'La diferencia entre el valor máximo y el mínimo debe ser menor que 1000',
  nbPtsCourbeMsg: 'El número de puntos debe estar entre 4 y 5000',
  Vide: 'El texto está vacío',
  TexteLong: 'El texto es demasiado largo',
  DonneesInvalides: 'Datos no válidos',
  CellulesVides: 'Las celdas vacías cuentan como 0',
  MilliersLus:
    'Las comas y los puntos se han leído como signos decimales: escriba los miles sin ellos',
  AvertQuad: 'La diferencia entre el valor máximo y el mínimo debe ser un múltiplo del paso',
  AvertAngInvalide: 'El ángulo no es válido',
  avRapNul: 'La razón no debe ser nula',
  avRay: 'El radio debe ser mayor que 0',
  ErrBar: 'No se puede crear: la suma de los coeficientes es nula',
  tagErr: 'Esta etiqueta ya se utiliza',
  ErrSelect: 'Hay que elegir al menos un elemento',
  ErrNoMac: 'No se ha elegido ninguna macro',
  Incorrect: 'Valor incorrecto',

  // Messages of the construction tools
  DejaCree: 'Este objeto ya existe',
  ch6: 'Los puntos de intersección ya existen',
  ch109: 'Estos objetos no se cortan',
  ch41: 'Un polígono debe tener al menos tres vértices',
  ch42: 'Una línea quebrada debe tener al menos tres vértices',
  PtIntDlg1: 'El lugar elegido no está en el interior',
  OpImp: 'Operación imposible',
  SupLiaisonImp1: 'No se puede desligar el punto: es un objeto final de una construcción',
  SupLiaisonImp2:
    'No se puede desligar el punto: un lugar geométrico o una macro utiliza sus posiciones',
  NoObjNum: 'No se ha creado ningún objeto numérico',
  ErrMAfPtLie: 'No se puede crear: no se ve ningún otro punto ligado al mismo objeto',
  ErrNomInd: 'Este punto debe tener nombre porque lo utiliza una medida o un sistema de referencia',
  cloneCree: 'Se ha creado el clon del objeto',
  AdImp:
    'No se puede añadir este objeto a la macro: se definió después de ella.\nReordene antes el objeto',
  SupImp: 'Debe quedar al menos un objeto',
  SolutionImp:
    'Los textos, las marcas y similares no pueden formar parte de una solución: ninguna respuesta se puede comparar con ellos',
  SolutionIsoImp:
    'Esta solución solo puede contener segmentos, polígonos y circunferencias dadas por su centro, cuyos puntos tengan nombre',
  SolutionLibre:
    'Todo lo que los alumnos dibujen de este tipo será correcto, esté donde esté: nada de lo que ven depende de ello',
  AvertRecDeb: 'El objeto se ha reordenado hacia el principio de la lista',
  AvertRecFin: 'El objeto se ha reordenado hacia el final de la lista',
  AvertRecImp: 'El objeto no se ha podido reordenar',
  AvertRecSelMul: 'Acción no disponible: solo debe haber un objeto seleccionado',
  ErrLongUn: 'No se puede aplicar esta construcción porque la figura no tiene longitud unidad',
  avertImNoUnit:
    'Atención: la figura no tiene longitud unidad.\nLa imagen tendrá su ancho original',

  // Messages about constructions
  ErrConst: 'Construcción rechazada: uno de los objetos iniciales no se utiliza',
  AvConst1: 'Las variables iniciales elegidas como objetos finales\nya no son objetos iniciales',
  ImpImposs: 'No se puede aplicar esta construcción.\nFaltan los objetos siguientes:\n',
  ErrLong: 'No se puede aplicar esta construcción porque la figura no tiene longitud unidad',
  errRec: 'Parámetros de recursión no válidos',
  errIter: 'Parámetros de iteración no válidos',
  errImpMax: 'Esta construcción no se permite: se crearían más de 250000 objetos',

  // Questions
  ch37: 'También se eliminarán uno o varios objetos que dependen de este. ¿Desea continuar?',
  ch38: 'Al eliminar este objeto se eliminará también la intersección de dos objetos. ¿Desea continuar?',
  AvertDirty: 'La figura actual no se ha guardado.\n¿Desea continuar?',
  Lieuhf: 'Parece que la curva no es visible.\n¿Desea conservarla?',
  HorsFen: 'El objeto creado está fuera de la ventana.\n¿Desea conservarlo?',
  AvertNonAnnul: 'Esta acción no se podrá deshacer.\n¿Desea continuar?',
  ch150: '¿Desea que este punto libre, que es un objeto inicial, sea también un objeto final?',

  // Short notices
  ObPunaise: 'El objeto se ha fijado',
  ObDepunaise: 'El objeto se ha liberado',
  PtMarque: 'El punto dejará rastro en el modo rastro',
  PtDemarque: 'El punto ya no dejará rastro',
  AvertTtDep: 'Se han liberado todos los objetos fijados',
  AvertNoDep: 'No se ha encontrado ningún objeto fijado',
  CopyOk: 'La figura se ha copiado en el portapapeles',
  CopyKo: 'No se ha podido copiar la figura en el portapapeles',
  CopyCanceled: 'Copia cancelada',
  ImageConversionError: 'No se ha podido convertir la figura en imagen',
  PictureTooLarge: 'La imagen sería demasiado grande. Elija una escala menor.',
  CopyCodeOk: 'El código de la figura se ha copiado en el portapapeles',
  CopyCodeKo: 'No se ha podido copiar el código de la figura en el portapapeles',
  PermanentUrlCopyOk: 'El enlace permanente se ha copiado en el portapapeles',
  PermanentUrlCopyKo: 'No se ha podido copiar el enlace permanente en el portapapeles',
  NotDone: 'No se ha podido hacer. Si se ha perdido la conexión, inténtelo de nuevo más tarde.',
  NotNow: 'No es posible con la figura tal como está ahora',

  // What measures count by
  MesUnite: 'Las longitudes y las áreas se miden en unidades del eje de abscisas',
  MesUniteVraie: 'Para usar las unidades de ambos ejes, calcule con las coordenadas de los puntos.',
  MesDessin: 'Este es el ángulo en el dibujo, no en el espacio',
  MesDessinVraie: 'Calcule el ángulo real a partir de las dimensiones del sólido.',

  // Files and figure codes
  Base64Err: 'El código Base64 no es válido',
  NomFichierErr: 'El nombre del archivo no es válido',
  UnreadFig: 'No se ha podido leer la figura guardada',
  ReplaceUnread: 'No se ha podido leer la figura guardada. ¿Desea guardar esta en su lugar?',
  FichierErr: 'No se ha elegido ningún archivo válido',
  errInvFile: 'Archivo no válido',
  VersionErr:
    'Este archivo se creó con una versión más reciente de Korvantix.\nActualice Korvantix para abrirlo',

  // Saving an exercise
  Resultat: 'Resultado',
  none: 'No se ha construido ningún objeto',
  anom: 'Hay que nombrar los objetos siguientes: ',
  aconst: 'Faltan objetos de tipo: ',
  res: 'El ejercicio está resuelto y guardado',
  notres: 'El ejercicio no está resuelto, pero se ha guardado',
  solved: 'El ejercicio está resuelto',
  notSolved: 'El ejercicio todavía no está resuelto',
  saved: 'La figura se ha guardado',
  FileAsked: 'Se está eligiendo un archivo en otra ventana, que puede estar detrás de esta.',
  NotSaved: 'No se ha podido guardar la figura',

  // Messages built from two fragments
  AvertLu1: 'La longitud ',
  AvertLu2: ' es ahora la longitud unidad de la figura',
  nbCelMax1: 'No más de ',
  nbCelMax2: ' celdas para una matriz así',
}

/**
 * Line breaks inside a text split what happened from what is asked, as in HorsFen, where the
 * question whether to keep the object stands on its own line. Both halves of such a text must stay
 * in one string, since the type allows one string for each key. AvertLu1 and AvertLu2 are the
 * other case, two keys for one sentence: with AB between them they read "La longitud AB es ahora
 * la longitud unidad de la figura", and the name can only stand in that place, so a translation
 * has to be built around it.
 */
export default texts
