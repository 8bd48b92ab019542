/*
 * Holds the Arabic sentences that getStr picks by key when the language is "ar". The table takes
 * its shape from the English one, which is imported as a type only and so isn't loaded from here
 * at run time.
 */
import type en from './en'

/**
 * A key that the English table lacks, or one left out here, fails the type check. Strings are
 * stored in reading order, so an editor may show Latin names such as KORVANTIX_BROWSER in another
 * place.
 */
const texts: typeof en = {
  ErrSave: 'حدث خطأ أثناء حفظ الملف: ',
  ErrOpen: 'حدث خطأ أثناء فتح الملف: ',
  ExpHTML: 'تصدير الشكل إلى ملف HTML',
  KvxFiles: 'ملفات Korvantix',
  PNGFiles: 'ملفات PNG',
  JPGFiles: 'ملفات JPEG',
  SVGFiles: 'ملفات SVG',
  ODGFiles: 'ملفات ODG',
  HTMLFiles: 'ملفات HTML',
  AllFiles: 'كل الملفات',
  AvertDirty: 'لم يحفظ الشكل. هل تريد الإنهاء دون حفظ؟',
  SaveFig: 'حفظ الشكل',
  OpenFig: 'فتح شكل kvf',
  Choice: 'اختر بين:',
  Save: 'حفظ',
  SaveAs: 'حفظ باسم',
  Discard: 'عدم الحفظ',
  Yes: 'نعم',
  No: 'لا',
  SaveProto: 'حفظ الإنشاء ',
  KVCFiles: 'ملفات kvc',
  expImSVG: 'حفظ في ملف صورة SVG',
  expImPNG: 'حفظ في ملف صورة PNG',
  expImJPG: 'حفظ في ملف صورة JPEG',
  expImODG: 'حفظ في ملف ODG (LibreOffice Draw)',
  Replace: 'يوجد ملف بهذا الاسم. هل تريد استبداله؟',
  Changed: 'تغيّر الملف في مكان آخر منذ ذلك الحين. هل تريد استبداله؟',
  NoBrowser:
    'يحتاج Korvantix إلى Chrome أو Chromium أو Edge. ثبّت أحدها، أو اذكر متصفحا من هذه العائلة في KORVANTIX_BROWSER.',
  NoWindow: 'هذا المتصفح لا يفتح أي نافذة. يمكن ذكر متصفح آخر في KORVANTIX_BROWSER: ',
  NoScreen: 'لا توجد شاشة: لم يُضبط DISPLAY ولا WAYLAND_DISPLAY.',
}

export default texts
