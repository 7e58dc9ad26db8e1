/*
 * Rates paints, colours, wheels, exhausts and tyres on one scale from 0 to 1, so that PickByRank
 * can compare them with a rival's loudness. Finishes, tyres and wheel categories come from fixed
 * tables, colours from their saturation and brightness, and exhausts from words in their names.
 * Changing a rating shifts the weights and so can change which part an existing seed gets.
 */
namespace Vantor.Data;

public static partial class RivalGenerator
{
    /// <summary>
    /// Fixed for all rivals, so a wheel has the same loudness whoever is choosing.
    /// </summary>
    const int WheelSpreadSeed = 24301;
    const float Middling = 0.5f;

    /// <summary>An exhaust is as loud as the words in its id and name.</summary>
    static readonly (float Amount, string[] Words)[] ExhaustWords =
    [
        (-0.14f, ["single"]), (-0.06f, ["round"]), (0.06f, ["dual"]), (0.05f, ["slash"]), (0.10f, ["uplift"]),
        (0.10f, ["wide", "bore"]), (0.06f, ["unequal", "stagger"]), (0.12f, ["heart"]), (0.16f, ["lightning"]),
        (0.20f, ["victory"]), (0.26f, ["scorpion"]), (0.28f, ["quad", "megaphone"]), (0.32f, ["cannon"]),
        (0.40f, ["organ", "peacock", "kujaku"]), (0.46f, ["takeyari", "chimney", "entotsu"]),
    ];

    internal static float ExhaustLoudness(ExhaustDefinition exhaust)
    {
        string text = $"{exhaust.Id} {exhaust.DisplayName}".ToLowerInvariant();
        // A single cannon, for example, would come to 0.42 - 0.14 + 0.32 = 0.60.
        float loudness = text.Contains("small") ? 0.12f : 0.42f;
        foreach (var (amount, words) in ExhaustWords)
        {
            // A group counts once however many of its words occur, so "quad megaphone" adds 0.28,
            // not 0.56.
            if (Array.Exists(words, text.Contains)) loudness += amount;
        }
        return Maths.Clamp01(loudness);
    }

    /// <summary>
    /// Rates both body paints and rim finishes. Ids have to match exactly, and an unlisted one
    /// counts as middling.
    /// </summary>
    static float PaintFinishLoudness(PaintPreset finish) => finish.Id switch
    {
        "plastic" => 0.06f,
        "gloss" => 0.12f,
        "satin" => 0.22f,
        "matte" => 0.38f,
        "pearl" => 0.46f,
        "brushed" => 0.55f,
        "metallic" => 0.62f,
        "candy" => 0.76f,
        "carbon" => 0.80f,
        "colorshift" => 0.87f,
        "forged" => 0.90f,
        "chrome" => 0.96f,
        _ => Middling,
    };

    static float ColourLoudness(PaintColor color)
    {
        var (_, saturation, value) = color.Color.ToHsv();
        // Greys, black and white come out at 0. Saturation 0.5 with value 0.8 gives 0.54, and the
        // top is reached once their product is about 0.74.
        return Maths.Clamp01(saturation * value * 1.35f);
    }

    static float WheelLoudness(WheelDefinition wheel)
    {
        // Moves each wheel by up to 0.065 either way, so that wheels of one category do not all
        // weigh the same. It comes from the wheel's id and so takes no draw from the rival's
        // sequence.
        float jitter = (BotNoise.Hash01(WheelSpreadSeed, BotNoise.StringHash(wheel.Id)) - 0.5f) * 0.13f;
        // The switch binds tighter than the plus: it rates the category, and the jitter is added
        // to that.
        return Maths.Clamp01(jitter + wheel.Category switch
        {
            RimCategory.TrashRim => 0,
            RimCategory.Steelies => 0.06f,
            RimCategory.Classic => 0.20f,
            RimCategory.AeroDisc => 0.32f,
            RimCategory.RuggedOffRoad => 0.36f,
            RimCategory.MeshWire => 0.50f,
            RimCategory.MultiSpoke => 0.56f,
            RimCategory.Tuner => 0.62f,
            RimCategory.SplitSpoke => 0.76f,
            RimCategory.Racing => 0.92f,
            _ => Middling,
        });
    }

    static float TireLoudness(TireCompound compound) => compound.Id switch
    {
        "street90" => 0.05f,
        "whiteline" => 0.16f,
        "twinstripe" => 0.26f,
        "roadsport" => 0.32f,
        "redline" => 0.50f,
        "apexrs" => 0.60f,
        "dspec" => 0.70f,
        "emberspec" => 0.76f,
        "azurespec" => 0.86f,
        "trackrt" => 0.95f,
        _ => Middling,
    };
}
