/*
 * Packs the colours, emission and lens look of one lamp island into its renderer's property
 * blocks. ApplyIsland sends zones, glows and lens settings to the lens slot, lets an attached
 * light weave add its own, and then deals with the housing. The three vector arrays are scratch
 * space reused for island after island, so they are cleared before each fill. Levels and colours
 * come from GetSignal, SignalColor and EmissionOf, so the headlight tint must be resolved
 * beforehand.
 */
namespace Vantor.Car.Effects;

public sealed partial class CarLightController
{
    const int LensSlot = 0, HousingSlot = 1, Slots = CarLightGlowShapeUtility.MaxPackedShapes;

    static readonly CarLightLensSettings DefaultLens = new();

    static class Ids
    {
        public static readonly ShaderId ZoneMask = "_ZoneMask", ZoneMaskTexelSize = "_ZoneMask_TexelSize";
        public static readonly ShaderId ZoneColors = "_ZoneColors", ZoneEmissions = "_ZoneEmissions";
        public static readonly ShaderId EmissionMask = "_EmissionMask", EmissionAtlasEnabled = "_EmissionAtlasEnabled";
        public static readonly ShaderId LegacyEmissionMask0 = "_LegacyEmissionMask0", LegacyEmissionMask1 = "_LegacyEmissionMask1";
        public static readonly ShaderId GlowShapeEmissions = "_GlowShapeEmissions", LightChartSize = "_LightChartSize";
        public static readonly ShaderId LensTint = "_LensTint", LensUnlitOpacity = "_LensUnlitOpacity", LensUnlitTint = "_LensUnlitTint";
        public static readonly ShaderId LensEdgeThickness = "_LensEdgeThickness", LensEdgeDarkness = "_LensEdgeDarkness";
        public static readonly ShaderId LensEdgeRange = "_LensEdgeRange", LensEdgeFalloff = "_LensEdgeFalloff";
        public static readonly ShaderId Pattern = "_Pattern", PatternScale = "_PatternScale", PatternStrength = "_PatternStrength";
        public static readonly ShaderId Smoothness = "_Smoothness", HousingTint = "_HousingTint", Reflectivity = "_Reflectivity";
    }

    readonly Vector4[] zoneColors = new Vector4[Slots], zoneEmissions = new Vector4[Slots], glowShapeEmissions = new Vector4[Slots];

    void ApplyIsland(CarLightIsland island, CarLightPart part)
    {
        var surface = CarLightSurfaceSettings.Load();
        var lensBlock = part.AssemblyRenderer.SlotBlock(LensSlot);
        WriteZones(island, lensBlock);
        WriteGlows(island, lensBlock);
        WriteLens(island, surface, lensBlock);
        // Runs after the three writers, so the weave has the last word on any lens property it
        // also sets.
        lightWeave.OrNull()?.AppendLensProperties(island, lensBlock);
        // A part with a living housing renderer of its own gets that renderer switched off, and
        // the housing slot is left unwritten.
        if (part.HousingRenderer.IsAlive())
        {
            part.HousingRenderer.Enabled = false;
            return;
        }

        var housingBlock = part.AssemblyRenderer.SlotBlock(HousingSlot);
        housingBlock.Set(Ids.HousingTint, surface.HousingTint);
        housingBlock.Set(Ids.Reflectivity, surface.HousingReflectivity);
        housingBlock.Set(Ids.Smoothness, surface.HousingSmoothness);
    }

    void WriteZones(CarLightIsland island, PropertyBlock block)
    {
        // Where there are glow shapes, they alone give light.
        bool suppress = island.glowShapes is { Count: > 0 };
        // The fourth component carries the signal level, raised to at least 1 by any standby
        // light. Level 0.5, emission 4 and standby 0.2 give strength 2.2 and a fourth component of
        // 1. Suppression zeroes the strength but not that component.
        void Fill(int slot, CarLightSignal signal, Color authored, float emission, float standby)
        {
            var color = SignalColor(signal, authored);
            float level = GetSignal(signal);
            zoneColors[slot] = color;
            float strength = suppress ? 0 : standby + level * emission;
            zoneEmissions[slot] = new Vector4(color.Rgb * strength, Math.Max(level, standby > 0 ? 1 : 0));
        }

        // An island with fewer zones would otherwise show the leftover zones of the one written
        // before it.
        Array.Clear(zoneColors);
        Array.Clear(zoneEmissions);
        Fill(0, island.baseSignal, island.baseColor, island.baseEmission, standby: 0);
        // Slot 0 is the base, so zone i goes to slot i + 1 and only Slots - 1 zones fit; later
        // ones are dropped. A null list makes the comparison false, and a null entry leaves its
        // slot at zero.
        for (int i = 0; i < island.zones?.Count && i + 1 < Slots; i++)
        {
            if (island.zones[i] is { } zone) Fill(i + 1, zone.signal, zone.color, zone.emission, zone.standbyEmission);
        }
        block.Set(Ids.ZoneColors, zoneColors);
        block.Set(Ids.ZoneEmissions, zoneEmissions);
        if (island.zoneMask is not { } mask) return;
        block.Set(Ids.ZoneMask, mask);
        // Holds the texel size, then the pixel size: a 256 by 128 mask gives (1/256, 1/128, 256,
        // 128). The minimum of 1 avoids dividing by zero.
        block.Set(Ids.ZoneMaskTexelSize, new Vector4(1f / Math.Max(mask.Width, 1), 1f / Math.Max(mask.Height, 1), mask.Width, mask.Height));
    }

    void WriteGlows(CarLightIsland island, PropertyBlock block)
    {
        Array.Clear(glowShapeEmissions);
        for (int i = 0; i < island.glowShapes?.Count && i < Slots; i++)
        {
            // A null shape is skipped without closing the gap, so a slot number stays equal to the
            // shape's index in the list.
            if (island.glowShapes[i] is not { } shape) continue;
            float emission = EmissionOf(shape);
            // The fourth component is a plain lit flag, unlike in the zones, where it carries a
            // level.
            glowShapeEmissions[i] = new Vector4(SignalColor(shape.signal, shape.color).Rgb * emission, emission > 0 ? 1 : 0);
        }
        block.Set(Ids.GlowShapeEmissions, glowShapeEmissions);

        bool hasAtlas = island.emissionMask != null;
        // Written in both cases, so an island without an atlas states it explicitly. The legacy
        // masks are sent only then, and an atlas takes precedence over them.
        block.Set(Ids.EmissionAtlasEnabled, hasAtlas ? 1 : 0);
        if (hasAtlas) block.Set(Ids.EmissionMask, island.emissionMask);
        if (!hasAtlas && island.legacyEmissionMask0 != null) block.Set(Ids.LegacyEmissionMask0, island.legacyEmissionMask0);
        if (!hasAtlas && island.legacyEmissionMask1 != null) block.Set(Ids.LegacyEmissionMask1, island.legacyEmissionMask1);
    }

    void WriteLens(CarLightIsland island, CarLightSurfaceSettings surface, PropertyBlock block)
    {
        const float edgeRange = CarLightSurfaceSettings.EdgeDistanceEncodingRange;
        var lens = island.lens ?? DefaultLens;
        // The profile is read without a null check, which holds because ApplyAll returns before
        // reaching any island when there is none. An override replaces both values together.
        var (thickness, darkness) = profile.overrideEdgeSettings
            ? (profile.edgeThicknessOverride, profile.edgeDarknessOverride)
            : (surface.LensEdgeThickness, surface.LensEdgeDarkness);

        block.Set(Ids.LensTint, lens.tint);
        block.Set(Ids.LensUnlitOpacity, 1);
        block.Set(Ids.LensUnlitTint, lens.unlitTint);
        // Limited to the same range that is sent as LensEdgeRange below, so the thickness cannot
        // exceed the distance the edge data covers.
        block.Set(Ids.LensEdgeThickness, Maths.Clamp(thickness, 0, edgeRange));
        block.Set(Ids.LensEdgeDarkness, Maths.Clamp01(darkness));
        block.Set(Ids.LensEdgeRange, edgeRange);
        block.Set(Ids.LensEdgeFalloff, Math.Max(surface.LensEdgeFalloff, 0));
        block.Set(Ids.Smoothness, surface.LensSmoothness);
        block.Set(Ids.Pattern, (float)lens.pattern);
        block.Set(Ids.PatternScale, lens.patternScale);
        block.Set(Ids.PatternStrength, lens.patternStrength);
        // A mirrored projection has a negative size and an unset one may be zero; both become
        // positive here.
        block.Set(Ids.LightChartSize, Vector2.Max(Vector2.Abs(island.projectionSize), new Vector2(0.0001f)));
    }
}
