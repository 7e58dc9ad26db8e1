/*
 * Holds the integer codes for the parts that shape a car's sound and turns them into the
 * synthesiser's own enums. CoreEngineVoice keeps a CarParts, asks SameAs whether a new one
 * differs, and passes the result of ForCore to the core. The codes are plain ints, so an unknown
 * one can occur: ForCore replaces it with a factory part, and ToString still finds words for it.
 */
using Vantor.Audio.Synth;

namespace Vantor.Audio;

/// <summary>The codes and records by which the game speaks to the engine synthesiser, the sound core.</summary>
public static class SoundCoreNative
{
    public const int PackVersion = EnginePack.Format, Block = EngineVoice.BlockSize;
    public const int PartNatural = 0, PartTurboFlutter = 1, PartTurboBov = 2, PartSupercharger = 3;
    public const int LayoutAuto = -1;
    public const int MufflerStock = 0, MufflerRace = 1, MufflerStraight = 2;
    public const int TuneOff = 0, TuneMild = 1, TuneBangs = 3;
    public const int MixNitro = (int)Layer.Nitro;
    public const int GearboxHelical = 0, GearboxStraightCut = 1;
    public const int IntakeFactory = -1, IntakeAirbox = 0, IntakeOpenFilter = 1, IntakeItb = 2;
    public const int TipRound = 0, TipSlash = 1, TipOval = 2, TipHeart = 3;
    public const int DetailFull = 0, DetailNear = 1, DetailFar = 2;

    /// <summary>
    /// A default CarParts is not the factory's: zero would mean a single turbo, afterfire off and
    /// an airbox, so these three are set. Zero is right for the rest, tipMm included, where it
    /// means the factory's tip.
    /// </summary>
    public static CarParts FactoryParts => new() { layout = LayoutAuto, afterfire = TuneMild, intake = IntakeFactory };

    /// <summary>What is fitted to a car, in the codes above. A <see cref="tipMm"/> below 1 is the factory's tip.</summary>
    public record struct CarParts
    {
        public int induction, layout, stage, muffler, afterfire, gearbox, intake, tipMm, tipCount, tipShape, tipLengthMm;

        public readonly bool SameAs(CarParts other) => this == other;

        /// <summary>A code that the core does not know stands for the factory's part, as it reads in the log.</summary>
        public readonly Synth.CarParts ForCore() => new(
            Known(induction, Induction.Natural), Known(layout, TurboLayout.Auto), stage, Known(muffler, Muffler.Stock),
            Known(afterfire, Afterfire.Mild), Known(gearbox, GearCut.Helical), Known(intake, IntakeKind.Factory),
            tipMm, tipCount, Known(tipShape, TipShape.Round), tipLengthMm);

        public override readonly string ToString()
        {
            string boost = Word(induction, "natural", "natural", "turbo flutter", "turbo blow-off", "supercharger");
            // LayoutAuto is -1, so the code moves up by one to index the words: -1 gives "auto", 3
            // gives "twin scroll", and 7 is shown as the bare number.
            string turbos = Word(layout + 1, $"{layout}", "auto", "single", "twin parallel", "twin sequential", "twin scroll");
            string shape = Word(tipShape, "round", "round", "slash", "oval", "heart");
            string tip = tipMm < 1 ? "factory tip" : $"tip {tipMm} mm x{tipCount} {shape} {tipLengthMm} mm";
            return $"{boost} (layout {turbos}), stage {stage}, muffler {Word(muffler, "stock", "stock", "race", "straight")}, "
                + $"afterfire {Word(afterfire, $"{afterfire}", "off", "mild", "crackle", "bangs")}, "
                + $"gearbox {Word(gearbox, "helical", "helical", "straight-cut")}, "
                + $"intake {Word(intake, "factory", "airbox", "open filter", "ITB")}, {tip}";
        }

        /// <summary>
        /// ElementAtOrDefault gives null for an index below 0 or past the end, so IntakeFactory,
        /// which is -1, reads as "factory" without a place in the list.
        /// </summary>
        static string Word(int code, string otherwise, params string[] words) => words.ElementAtOrDefault(code) ?? otherwise;

        /// <summary>
        /// IsDefined throws when the code's type is not the enum's underlying type, so T must be an
        /// enum based on int.
        /// </summary>
        static T Known<T>(int code, T otherwise) where T : struct, Enum =>
            Enum.IsDefined(typeof(T), code) ? (T)Enum.ToObject(typeof(T), code) : otherwise;
    }
}
