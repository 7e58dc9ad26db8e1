/*
 * Numbers the scripts for the two places where the blob names them: the low byte of a word in the
 * Script table, and one byte per script in the ScriptExtensions lists. Both are cast to this enum
 * without a lookup, so moving or inserting a name would make the stored bytes mean other scripts,
 * while code that tests scripts by name would still compile.
 */
namespace Vantor.Localization.Shaping;

/// <summary>The writing systems. The numbers are those of the property blob.</summary>
public enum UnicodeScript : byte
{
    /// <summary>
    /// Unknown has to stay zero, as a code point in no script range gets it. Latin is the fourth
    /// name and so byte 3.
    /// </summary>
    Unknown, Common, Inherited, Latin, Greek, Cyrillic, Armenian, Hebrew, Arabic, Syriac, Thaana, Devanagari, Bengali, Gurmukhi,
    Gujarati, Oriya, Tamil, Telugu, Kannada, Malayalam, Sinhala, Thai, Lao, Tibetan, Myanmar, Georgian, Hangul, Ethiopic, Cherokee,
    CanadianAboriginal, Ogham, Runic, Khmer, Mongolian, Hiragana, Katakana, Bopomofo, Han, Yi, OldItalic, Gothic, Deseret, Tagalog,
    Hanunoo, Buhid, Tagbanwa, Limbu, TaiLe, LinearB, Ugaritic, Shavian, Osmanya, Cypriot, Braille, Buginese, Coptic, NewTaiLue,
    Glagolitic, Tifinagh, SylotiNagri, OldPersian, Kharoshthi, Balinese, Cuneiform, Phoenician, PhagsPa, Nko, Sundanese, Lepcha,
    OlChiki, Vai, Saurashtra, KayahLi, Rejang, Lycian, Carian, Lydian, Cham, TaiTham, TaiViet, Avestan, EgyptianHieroglyphs,
    Samaritan, Lisu, Bamum, Javanese, MeeteiMayek, ImperialAramaic, OldSouthArabian, InscriptionalParthian, InscriptionalPahlavi,
    OldTurkic, Kaithi, Batak, Brahmi, Mandaic, Chakma, MeroiticCursive, MeroiticHieroglyphs, Miao, Sharada, SoraSompeng, Takri,
    CaucasianAlbanian, BassaVah, Duployan, Elbasan, Grantha, PahawhHmong, Khojki, LinearA, Mahajani, Manichaean, MendeKikakui, Modi,
    Mro, OldNorthArabian, Nabataean, Palmyrene, PauCinHau, OldPermic, PsalterPahlavi, Siddham, Khudawadi, Tirhuta, WarangCiti, Ahom,
    AnatolianHieroglyphs, Hatran, Multani, OldHungarian, SignWriting, Adlam, Bhaiksuki, Marchen, Newa, Osage, Tangut, MasaramGondi,
    Nushu, Soyombo, ZanabazarSquare, Dogra, GunjalaGondi, Makasar, Medefaidrin, HanifiRohingya, Sogdian, OldSogdian, Elymaic,
    Nandinagari, NyiakengPuachueHmong, Wancho, Chorasmian, DivesAkuru, KhitanSmallScript, Yezidi, CyproMinoan, OldUyghur, Tangsa,
    Toto, Vithkuqi, Kawi, NagMundari, Garay, GurungKhema, KiratRai, OlOnal, Sunuwar, Todhri, TuluTigalari, BeriaErfe, Sidetic,
    /// <summary>
    /// A new script goes after the last name, with the number that the blob uses for it, 255 at
    /// most.
    /// </summary>
    TaiYo, TolongSiki,
}
