/*
 * Writes a preset's sweep, divisions and tick style into the tick graphic. Configure loads the
 * preset's scale, then the matching case sets the arc and styles the three tiers through SetLines,
 * SetDots or SetBlocks. These rely on ConfigureTier, which resets the common settings of a tier,
 * so whatever is special to one preset has to be assigned after it.
 */
namespace Vantor.UI.Hud;

public sealed partial class GaugeTicks
{
    static readonly Color Pale = new(0.85f, 0.87f, 0.9f), Steel = new(0.8f, 0.83f, 0.88f);

    protected override void Configure(GaugeDialPreset preset)
    {
        // Runs before the cases, so that the divisions they write to OwnScale have the last word.
        SetPresetScale(preset);
        switch (preset)
        {
            case GaugeDialPreset.Tachometer:
                SetDivisions(halfSweep: 125f, minorPerMajor: 2, subPerMinor: 1);
                SetLines((20f, 4f), (11f, 2.5f, Pale), (6f, 1.5f, new Color(0.7f, 0.72f, 0.78f)));
                break;
            case GaugeDialPreset.Speedometer:
                SetDivisions(halfSweep: 135f, minorPerMajor: 2, subPerMinor: 2);
                SetLines((18f, 3.5f), (12f, 2.2f, Pale), (7f, 1.4f, new Color(0.66f, 0.69f, 0.75f)));
                // Must follow SetLines, which styles the sub tier but leaves it switched off.
                subTier.enabled = true;
                break;
            case GaugeDialPreset.SmallSweep:
                SetDivisions(halfSweep: 52f, minorPerMajor: 4, subPerMinor: 1);
                SetLines((12f, 3f), (7f, 1.8f, Pale), (4f, 1.2f, Color.Grey));
                break;
            case GaugeDialPreset.Boost:
                SetDivisions(halfSweep: 140f, minorPerMajor: 5, subPerMinor: 1);
                SetLines((14f, 3f), (7f, 1.6f, Steel), (4f, 1f, Color.Grey));
                // Must follow SetLines, which makes both ends equally wide; the line now tapers
                // from 3 to 1.
                majorTier.widthAtTip = 1f;
                break;
            case GaugeDialPreset.MinimalDots: SetDots(); break;
            case GaugeDialPreset.ArcBlocks: SetBlocks(); break;
        }
    }

    void SetDivisions(float halfSweep, int minorPerMajor, int subPerMinor)
    {
        // The sweep is symmetrical about zero: a halfSweep of 125 runs from -125 to 125, 250
        // degrees in all.
        OwnArc.startAngle = -halfSweep;
        OwnArc.endAngle = halfSweep;
        OwnScale.minorPerMajor = minorPerMajor;
        OwnScale.subPerMinor = subPerMinor;
    }

    void SetLines((float Length, float Width) major, (float Length, float Width, Color Color) minor,
        (float Length, float Width, Color Color) sub)
    {
        ConfigureTier(majorTier, GaugeTickShape.Line, major.Length, major.Width, Color.White);
        ConfigureTier(minorTier, GaugeTickShape.Line, minor.Length, minor.Width, minor.Color);
        ConfigureTier(subTier, GaugeTickShape.Line, sub.Length, sub.Width, sub.Color);
        subTier.enabled = false;
    }

    void SetDots()
    {
        SetDivisions(halfSweep: 120f, minorPerMajor: 1, subPerMinor: 1);
        OwnScale.majorStep = 1f;
        // A dot takes its size from dotRadius, so length and width are zero. With no length, its
        // middle lies on the arc radius whatever the anchor.
        ConfigureTier(majorTier, GaugeTickShape.Dot, 0f, 0f, Color.White);
        (majorTier.anchor, majorTier.dotRadius, majorTier.dotSides) = (GaugeTickAnchor.Centered, 3.5f, 14);
        minorTier.enabled = subTier.enabled = false;
    }

    void SetBlocks()
    {
        // Hands the current divisions back unchanged, so only the sweep is set.
        SetDivisions(halfSweep: 125f, OwnScale.minorPerMajor, OwnScale.subPerMinor);
        // The width is zero because an arc block is as wide as its arcDegrees.
        ConfigureTier(majorTier, GaugeTickShape.Arc, 14f, 0f, Color.White);
        (majorTier.arcDegrees, majorTier.arcSegments, majorTier.cornerRadius) = (3.5f, 5, 1.5f);
        ConfigureTier(minorTier, GaugeTickShape.Arc, 7f, 0f, Steel);
        (minorTier.arcDegrees, minorTier.arcSegments) = (1.6f, 3);
        subTier.enabled = false;
    }

    /// <summary>
    /// Switches the tier on, so callers that want it off must do that afterwards. Dot and arc sizes
    /// keep their old values here.
    /// </summary>
    static void ConfigureTier(GaugeTickTier tier, GaugeTickShape shape, float length, float width, Color color)
    {
        tier.enabled = true;
        tier.shape = shape;
        tier.length = length;
        tier.width = width;
        tier.widthAtTip = width;
        tier.color = color;
        tier.anchor = GaugeTickAnchor.Inward;
        tier.alignment = GaugeTickAlignment.Radial;
        tier.radialOffset = 0f;
        tier.cornerRadius = 0f;
        (tier.drawEvery, tier.drawOffset) = (1, 0);
        tier.useSweepGradient = tier.useLengthGradient = tier.skipFirst = tier.skipLast = false;
    }
}
