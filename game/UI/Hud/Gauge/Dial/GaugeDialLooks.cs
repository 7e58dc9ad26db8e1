namespace Vantor.UI.Hud;

/// <summary>A stretch of a dial's values with its own look, such as the red end.</summary>
public sealed class GaugeDialZone
{
    const float Slack = 1e-4f;

    public string name = "Zone";
    public float fromValue = 8f, toValue = 9f;

    public bool overrideTickColor = true, hideTicks;
    public Color tickColor = new(1f, 0.22f, 0.18f);
    public float tickLengthScale = 1f, tickWidthScale = 1f;
    public int tickEvery = 1;

    public bool overrideLabelColor = true, hideLabels;
    public Color labelColor = new(1f, 0.22f, 0.18f);
    public float labelScale = 1f, labelRadialOffset, labelAngleOffset, labelRotationOffset;

    public bool drawBand;
    public Color bandColor = new(1f, 0.18f, 0.14f);
    public float bandRadialOffset, bandThickness = 6f, bandPaddingDegrees, bandDegreesPerSegment = 3f;

    public float Minimum => MathF.Min(fromValue, toValue);
    public float Maximum => MathF.Max(fromValue, toValue);

    public bool Contains(float value) => value >= Minimum - Slack && value <= Maximum + Slack;
}

/// <summary>A line along the dial's arc, or all the way round.</summary>
public sealed class GaugeDialRing
{
    public bool enabled = true, fullCircle, useGradient;
    public float radialOffset, thickness = 2f;
    public float startPaddingDegrees, endPaddingDegrees, degreesPerSegment = 3f;
    public Color color = Color.White;
    public Gradient gradient = new();
}

/// <summary>Gradients along the arc and along each tick.</summary>
public class GaugeDialShading
{
    public bool useSweepGradient, useLengthGradient;
    public Gradient sweepGradient = new(), lengthGradient = new();

    public Color Sweep(float normalized) => useSweepGradient && sweepGradient != null ? sweepGradient.Evaluate(normalized) : Color.White;

    public Color Length(float normalized) =>
        useLengthGradient && lengthGradient != null ? lengthGradient.Evaluate(normalized) : Color.White;
}

public enum GaugeTickShape { Line, Arc, Dot }

public enum GaugeTickAnchor { Inward, Outward, Centered }

public enum GaugeTickAlignment { Radial, Upright }

/// <summary>The look of the major, the minor or the sub ticks. Its own shading counts where the dial's does not.</summary>
public sealed class GaugeTickTier : GaugeDialShading
{
    public bool enabled = true;
    public GaugeTickShape shape;
    public GaugeTickAnchor anchor;
    public GaugeTickAlignment alignment;
    public Color color = Color.White;
    public float length = 18f, radialOffset, width = 3f, widthAtTip = 3f, cornerRadius, arcDegrees = 2f, dotRadius = 3f;
    public int cornerSegments = 3, arcSegments = 4, dotSides = 12;
    public int drawEvery = 1, drawOffset;

    /// <summary>Of the whole list of ticks, not of this tier.</summary>
    public bool skipFirst, skipLast;

    public Color Evaluate(float normalized) => color * Sweep(normalized);
}
