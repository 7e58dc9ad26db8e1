/*
 * Dresses a generated rival's car to match a loudness between 0 and 1. BuildLook draws each part
 * in turn from the shared sequence, mostly through PickByRank, which weighs options by how near
 * their own loudness lies to the target. Wear follows difficulty instead, and the plate has a
 * random source of its own. The order of the picks is part of the result: each one advances the
 * generator that the next one uses.
 */
using MufflerVariant = Vantor.Audio.ProceduralEngineAudio.MufflerVariant;

namespace Vantor.Data;

// Every option has a loudness from 0 to 1, and so has the rival: the stronger they are, the showier their car.
public static partial class RivalGenerator
{
    /// <summary>
    /// The weakest rival's wear is scaled from this: at difficulty 0 no wear amount exceeds 0.2.
    /// </summary>
    const float MaximumWear = 0.2f;
    const int PlateSeedSalt = 727678;
    const float SmallestWeight = 0.004f;    // keeps every option possible

    /// <summary>Draws one item, favouring those whose rank lies near the target. An empty list takes no draw.</summary>
    internal static T? PickByRank<T>(ref Rng rng, IReadOnlyList<T> items, Func<T, float> rank, float target, float sigma)
    {
        if (items.Count == 0) return default;
        var weights = new float[items.Count];
        float total = 0;
        for (int index = 0; index < items.Count; index++)
        {
            // A bell curve around the target. With a sigma of 0.2, an exact match weighs 1.004, an
            // item 0.2 away about 0.61, and one a full 1 away little more than the smallest
            // weight.
            weights[index] = MathF.Exp(-Maths.Square(rank(items[index]) - target) / (2 * sigma * sigma)) + SmallestWeight;
            total += weights[index];
        }
        // The draw is a point along all the weights laid end to end. With weights 1, 0.6 and 0.4,
        // a draw of 0.6 gives 1.2, which passes the first item and falls within the second.
        float pick = rng.Value() * total;
        for (int index = 0; index < items.Count; index++)
        {
            pick -= weights[index];
            if (pick <= 0) return items[index];
        }
        // Rounding can leave a trace of pick after the last subtraction, and the last item then
        // takes it.
        return items[^1];
    }

    static void BuildLook(ref Rng rng, GeneratedRivalSheet sheet, float loudness)
    {
        var car = sheet.Car;
        var paint = PickByRank(ref rng, PaintPresetCatalog.All, PaintFinishLoudness, loudness, 0.30f);
        // The palette depends on the paint, so the paint is picked first. The target is squeezed
        // into 0.05 to 0.95.
        var color = PickByRank(ref rng, PaintColorCatalog.PaletteFor(paint.Id), ColourLoudness, loudness * 0.9f + 0.05f, 0.26f);
        sheet.Wheel = PickWheel(ref rng, car, loudness);
        var rim = PickByRank(ref rng, RimFinishCatalog.All, PaintFinishLoudness, loudness, 0.26f);
        var rimColor = PickRimColor(ref rng, rim, loudness);
        var stance = PickStance(ref rng, loudness);
        sheet.Exhaust = PickByRank(ref rng, ContentRegistry.Exhausts, ExhaustLoudness, loudness, 0.24f) ?? FactoryParts.Exhaust(car);
        sheet.Muffler = PickMuffler(ref rng, loudness);
        sheet.Spoiler = PickSpoiler(ref rng, car, loudness);
        var wear = PickWear(ref rng, sheet.Difficulty01);
        var underglow = PickUnderglow(ref rng, loudness);
        // The tyres are drawn here, after the underglow, though they look like a mere setting.
        // PickPlate takes nothing from the sequence.
        sheet.Visual = new(paint, color, stance, rim, rimColor, wear, underglow)
        {
            Tires = PickTires(ref rng, loudness),
            LicensePlate = PickPlate(sheet.Seed),
        };
    }

    static WheelDefinition PickWheel(ref Rng rng, CarDefinition car, float loudness)
    {
        // Wheels without a template are left out. If none remain, no draw is taken and the car
        // keeps its stock wheel.
        var wheels = Array.FindAll(ContentRegistry.Wheels, wheel => wheel.HasTemplate);
        return PickByRank(ref rng, wheels, WheelLoudness, loudness, 0.2f) ?? car.StockWheel;
    }

    static PaintColor PickRimColor(ref Rng rng, PaintPreset finish, float loudness)
    {
        bool accent = rng.Chance(loudness * 0.35f + 0.05f);
        // At loudness 0.8 there is a 33% chance of an accent, aimed at 0.84; otherwise the rims
        // stay muted, aimed at 0.28.
        float target = accent ? Maths.Lerp(0.4f, 0.95f, loudness) : loudness * 0.35f;
        return PickByRank(ref rng, RimColorCatalog.PaletteFor(finish.Id), ColourLoudness, target, 0.24f);
    }

    static StanceSettings PickStance(ref Rng rng, float loudness)
    {
        // One amount drives camber, offsets, drop and wheel size together, so the stance hangs
        // together. Loudness 0.5 gives between 0.25 and 0.65.
        float amount = Maths.Clamp01(loudness * 0.9f + rng.Signed() * 0.2f);
        float camber = Maths.Lerp(-0.4f, -9.84f, amount);
        // The initialisers run in the order written and three of them draw, so swapping those
        // lines changes the stance of existing rivals. The limits are applied last, to the
        // finished values.
        return GarageCustomizationStore.WithinLimits(new()
        {
            FrontCamber = camber,
            RearCamber = camber * rng.Range(0.85f, 1.25f),
            FrontOffset = 0.156f * amount * (rng.Value() * 0.3f + 0.7f),
            RearOffset = 0.17f * amount * (rng.Value() * 0.25f + 0.75f),
            BodyDrop = Maths.Lerp(0.004f, 0.054f, amount),
            WheelScale = Maths.Lerp(0.77f, 0.94f, amount),
            WheelWidth = Maths.Lerp(0.84f, 1.08f, amount),
        });
    }

    /// <summary>
    /// The jitter blurs the steps: loudness 0.5 ranges from 0.32 to 0.68, which allows the sport or
    /// the race exhaust.
    /// </summary>
    static MufflerVariant PickMuffler(ref Rng rng, float loudness) => (loudness + rng.Signed() * 0.18f) switch
    {
        < 0.3f => MufflerVariant.Stock,
        < 0.58f => MufflerVariant.SportCatBack,
        < 0.84f => MufflerVariant.RaceExhaust,
        _ => MufflerVariant.StraightPipe,
    };

    static SpoilerDefinition PickSpoiler(ref Rng rng, CarDefinition car, float loudness)
    {
        var wings = Array.FindAll(ContentRegistry.SpoilersFor(car), wing => !wing.CarExclusive);
        // The number of draws varies: none without wings, one when the chance fails, two when a
        // wing is chosen. The chance runs from 12% to 85%.
        return wings.Length > 0 && rng.Chance(loudness * 0.73f + 0.12f) ? wings[rng.Index(wings.Length)] : car.StockSpoiler;
    }

    static VehicleWearSettings PickWear(ref Rng rng, float difficulty)
    {
        // Wear shrinks as rivals get stronger: 0.07 at difficulty 0.5, and nothing from about 0.77
        // up. The draws are taken even then.
        float most = Maths.Clamp01(1 - 1.3f * difficulty) * MaximumWear;
        return VehicleWearSettings.Uniform(
            most * rng.Range(0.5f, 1), most * rng.Range(0.2f, 0.7f), most * rng.Range(0.05f, 0.5f), rng.Range(0, 1000));
    }

    static UnderglowCustomization PickUnderglow(ref Rng rng, float loudness)
    {
        // Up to loudness 0.5 this returns without a draw. Above it the chance is the excess, so
        // 0.9 gives 40%.
        if (loudness <= 0.5f || !rng.Chance(loudness - 0.5f)) return UnderglowCustomization.Off;

        // The first preset is "off".
        var preset = UnderglowPresetCatalog.All[1 + rng.Index(UnderglowPresetCatalog.All.Count - 1)];
        return new(preset, UnderglowColorCatalog.All[rng.Index(UnderglowColorCatalog.All.Count)]);
    }

    static TireSettings PickTires(ref Rng rng, float loudness) =>
        TireSettings.For(PickByRank(ref rng, TireCompoundCatalog.All, TireLoudness, loudness, 0.24f));

    /// <summary>
    /// The plate depends on the rival's seed alone, so changing how plates are made leaves the
    /// other picks as they were.
    /// </summary>
    static LicensePlateCustomization PickPlate(int seed) =>
        default(LicensePlateCustomization).WithText(LicensePlateText.RandomSerial(new Random(seed ^ PlateSeedSalt)));
}
