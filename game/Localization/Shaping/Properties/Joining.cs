/*
 * Names the two joining properties that the provider cuts from the word of a Ranges entry, one
 * byte for each. The bytes are cast straight to these enums, so a name's position is part of the
 * blob's format and must change together with the data.
 */
namespace Vantor.Localization.Shaping;

/// <summary>On which sides a cursive letter joins its neighbours.</summary>
public enum JoiningType : byte
{
    /// <summary>
    /// NonJoining has to stay zero, since a code point in no range gets the enum's default.
    /// </summary>
    NonJoining, Transparent, JoinCausing, LeftJoining, RightJoining, DualJoining,
}

/// <summary>The letters that share their joined shapes.</summary>
public enum JoiningGroup : byte
{
    /// <summary>
    /// The zero member is what an unlisted code point yields. The rest must match bits 16 to 23 of
    /// the word.
    /// </summary>
    NoJoiningGroup, AfricanFeh, AfricanNoon, AfricanQaf, Ain, Alaph, Alef, Beh, Beth, BurushaskiYehBarree, Dal, DalathRish, E,
    FarsiYeh, Fe, Feh, FinalSemkath, Gaf, Gamal, Hah, HanifiRohingyaKinnaYa, HanifiRohingyaPa, He, Heh, HehGoal, Heth, Kaf, Kaph,
    KashmiriYeh, Khaph, KnottedHeh, Lam, Lamadh, MalayalamBha, MalayalamJa, MalayalamLla, MalayalamLlla, MalayalamNga, MalayalamNna,
    MalayalamNnna, MalayalamNya, MalayalamRa, MalayalamSsa, MalayalamTta, ManichaeanAleph, ManichaeanAyin, ManichaeanBeth,
    ManichaeanDaleth, ManichaeanDhamedh, ManichaeanFive, ManichaeanGimel, ManichaeanHeth, ManichaeanHundred, ManichaeanKaph,
    ManichaeanLamedh, ManichaeanMem, ManichaeanNun, ManichaeanOne, ManichaeanPe, ManichaeanQoph, ManichaeanResh, ManichaeanSadhe,
    ManichaeanSamekh, ManichaeanTaw, ManichaeanTen, ManichaeanTeth, ManichaeanThamedh, ManichaeanTwenty, ManichaeanWaw,
    ManichaeanYodh, ManichaeanZayin, Meem, Mim, Noon, Nun, Nya, Pe, Qaf, Qaph, Reh, ReversedPe, RohingyaYeh, Sad, Sadhe, Seen,
    Semkath, Shin, StraightWaw, SwashKaf, SyriacWaw, Tah, Taw, TehMarbuta, TehMarbutaGoal, HamzaOnHehGoal, Teth, ThinYeh,
    VerticalTail, Waw, Yeh, YehBarree, YehWithTail, Yudh, YudhHe, Zain, Zhain,
}
