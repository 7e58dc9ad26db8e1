/*
 * Turns dial values, taken from the major ticks or from an authored list, into text placements and
 * then into glyph quads in one mesh. BuildMesh calls GetPlacements, which filters and caps what
 * CollectLabels yields and passes each label to Place, where scale, arc, shading and zones settle
 * its position, turn, size and colour. A GaugeTextRun then writes the placements. They travel
 * through one static buffer shared by all instances, so its contents hold only until the next
 * build.
 */
using System.Globalization;

namespace Vantor.UI.Hud;

public enum GaugeLabelSource { Scale, Custom }

public enum GaugeLabelRotation { Upright, Tangential, TangentialInward, Radial, RadialInward, Fixed }

public sealed class GaugeLabelEntry
{
    public float value;
    public string text = "0";
}

public record struct GaugeLabelPlacement(Vector2 Position, float RotationDegrees, float Scale, Color Color, string Text);

/// <summary>The numbers round a gauge face, all in one mesh.</summary>
public sealed class GaugeLabels : GaugeFaceGraphic
{
    static readonly List<GaugeLabelPlacement> placementBuffer = new(64);

    [Authored] Font fontAsset;
    [Authored] float fontSize = 28f, characterSpacing;
    [Authored] bool bold, italic;

    [Authored] GaugeLabelSource source;
    [Authored] int labelEveryMajor = 1, labelOffset, maximumLabels = 64;
    [Authored] bool skipFirst, skipLast;
    [Authored] GaugeLabelEntry[] customLabels = [];
    [Authored] float valueScale = 1f, valueOffset;
    [Authored] string format = "0", prefix = "", suffix = "";

    [Authored] float radialOffset = -34f, angleOffset, rotationOffset, fixedRotation;
    [Authored] GaugeLabelRotation rotationMode;
    [Authored] bool flipUpsideDown;
    [Authored] Vector2 pivot = new(0.5f);
    [Authored] GaugeTextBox measureBox;
    [Authored] bool useSweepGradient;
    [Authored] Gradient sweepGradient = new();
    [Authored] Curve sizeAcrossDial = Curve.Constant(1f);

    public Font FontAsset { get => fontAsset; set => Change(ref fontAsset, value); }

    /// <summary>Of the last build.</summary>
    public int LabelCount { get; private set; }
    public int MissingGlyphs { get; private set; }

    /// <summary>
    /// Scales before it offsets: with valueScale 0.1, valueOffset 0 and format "0", a value of 50
    /// becomes "5". The invariant culture keeps the decimal mark a point in any system language.
    /// </summary>
    public string Format(float value) =>
        prefix + (valueScale * value + valueOffset).ToString(format.OrIfEmpty("0"), CultureInfo.InvariantCulture) + suffix;

    public int GetPlacements(List<GaugeLabelPlacement> results)
    {
        results.Clear();
        if (Arc == null || Scale == null) return 0;
        // Empty texts go before the cap is counted, so they use up none of it. Labels that Place
        // rejects, or that end with a scale of zero or less, are dropped afterwards and do count
        // towards it.
        foreach ((float value, string text) in CollectLabels().Where(label => !string.IsNullOrEmpty(label.Text)).Take(maximumLabels))
            if (Place(value, text) is { Scale: > 0f } placement) results.Add(placement);
        return results.Count;
    }

    protected override void BuildMesh(UiMesh mesh)
    {
        LabelCount = MissingGlyphs = 0;
        if (fontAsset == null || GetPlacements(placementBuffer) == 0) return;
        var run = new GaugeTextRun(fontAsset, fontSize, bold, italic, characterSpacing);
        foreach (GaugeLabelPlacement placement in placementBuffer)
        {
            // The font gets the text before Emit, which looks up each character and skips those it
            // cannot find.
            fontAsset.Add(placement.Text);
            if (run.Emit(mesh, placement, pivot, measureBox) > 0) LabelCount++;
        }
        // The run is a struct that counts over all the labels, so the total must be read from this
        // same variable; a copy would keep a count of its own.
        MissingGlyphs = run.MissingGlyphs;
    }

    protected override void Configure(GaugeDialPreset preset)
    {
        source = GaugeLabelSource.Scale;
        labelEveryMajor = 1;
        valueScale = 1f;
        valueOffset = 0f;
        (rotationMode, rotationOffset, angleOffset) = (GaugeLabelRotation.Upright, 0f, 0f);
        (measureBox, pivot) = (GaugeTextBox.GlyphBounds, new Vector2(0.5f));
        SetPresetScale(preset);
        (fontSize, radialOffset, format) = preset switch
        {
            GaugeDialPreset.Tachometer => (30f, -38f, "0"),
            GaugeDialPreset.Speedometer => (22f, -34f, "0"),
            GaugeDialPreset.SmallSweep => (16f, -22f, "0.0"),
            GaugeDialPreset.Boost => (18f, -26f, "0.0"),
            GaugeDialPreset.MinimalDots or GaugeDialPreset.ArcBlocks => (24f, -32f, "0"),
            _ => (fontSize, radialOffset, format),
        };
    }

    IEnumerable<(float Value, string Text)> CollectLabels()
    {
        // Custom texts are used as written: the format, the label interval and the skip flags
        // apply to ticks only.
        if (source == GaugeLabelSource.Custom) return customLabels.Select(label => (label.value, label.text));
        List<GaugeDialTick> ticks = CollectTicks();
        // With labelEveryMajor 2 and labelOffset 1, the major ticks with TierIndex 1, 3, 5 keep
        // their labels. The skip flags compare Index with the whole tick list, so skipLast removes
        // a label only if the very last tick is a major one.
        return ticks
            .Where(tick => tick.Tier == GaugeDialTier.Major && Mod(tick.TierIndex - labelOffset, labelEveryMajor) == 0)
            .Where(tick => !(skipFirst && tick.Index == 0) && !(skipLast && tick.Index == ticks.Count - 1))
            .Select(tick => (tick.Value, Format(tick.Value)));
    }

    GaugeLabelPlacement? Place(float value, string text)
    {
        float position = Scale.NormalizedOf(value), size = sizeAcrossDial?.Evaluate(position, 1f) ?? 1f;
        float angle = Arc.AngleAt(position) + angleOffset, radius = Arc.radius + radialOffset, turn = 0f;
        Color color = Shading?.Sweep(position) ?? (useSweepGradient ? sweepGradient.Evaluate(position) : Color.White);
        // Zones that overlap add up: offsets are summed and scales multiplied, so 0.5 and 1.2 make
        // 0.6, while the last colour override wins.
        foreach (GaugeDialZone zone in Zones)
        {
            if (zone == null || !zone.Contains(value)) continue;
            if (zone.hideLabels) return null;
            if (zone.overrideLabelColor) color = zone.labelColor;
            (angle, radius, turn) = (angle + zone.labelAngleOffset, radius + zone.labelRadialOffset, turn + zone.labelRotationOffset);
            size *= zone.labelScale;
        }
        // The rotation follows the angle after zone offsets. The zones' own turn is added after
        // any flip, so it has no say in whether the text is flipped.
        return new GaugeLabelPlacement(Center + radius * GaugeDialArc.Direction(angle),
            ResolveRotation(angle) + turn, size, Color * color, text);
    }

    float ResolveRotation(float angle)
    {
        float rotation = rotationOffset + rotationMode switch
        {
            GaugeLabelRotation.Tangential => -angle,
            GaugeLabelRotation.TangentialInward => 180f - angle,
            GaugeLabelRotation.Radial => 90f - angle,
            GaugeLabelRotation.RadialInward => -90f - angle,
            GaugeLabelRotation.Fixed => fixedRotation,
            _ => 0f,
        };
        // A negative cosine means the text would stand on its head. Tangential at 120 degrees
        // gives -120, whose cosine is -0.5, so the result is 60.
        return flipUpsideDown && MathF.Cos(rotation * Maths.Deg2Rad) < 0f ? rotation + 180f : rotation;
    }
}
