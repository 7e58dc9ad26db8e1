namespace Vantor.Bakery.Levels;

/// <summary>Something that town ground is made of; each cell takes a shade between the two.</summary>
public struct FrontageSurface
{
    public string name;
    public Color colour;
    public float shadeMin, shadeMax;
}

/// <summary>A surface that is chosen where the noise is below a limit.</summary>
public struct FrontageMixRow
{
    public int surface;
    public float below;
}

public enum FrontageBandKind : byte { Gutter, Paved, Yard }

/// <summary>One band of a front. A paved band without a width reaches to the back of the plot.</summary>
public struct FrontageBand
{
    public FrontageBandKind kind;
    public float width;
    public int columns;
    public FrontageMixRow[] mix;
    public float noiseScale;
}

/// <summary>One way to line the road: its bands, from the road's edge outward.</summary>
public struct FrontageProfile
{
    public string name, fact;
    public FrontageBand[] bands;
    public float yardBare;
}

/// <summary>The look of streets, forecourts and lay-bys. Lengths are metres; scales are of the noise, per metre.</summary>
public sealed class FrontageStyle : Asset
{
    public Material material;
    public FrontageSurface[] surfaces = [];
    public FrontageProfile[] profiles = [];

    public float gutterLift = 0.004f, gutterDish = 0.003f, gutterLowLine = 0.55f, gutterJoint = 2f;
    public float gutterReturn;          // how far a gutter follows a side road; 0: as deep as the plot
    public float pavedDrop = 0.006f, underPlateDrop = 0.035f, pavedStep = 2f;

    public float cell = 2.5f, jitter = 0.6f, lift = 0.05f;
    public float raggedBand = 4f;       // yards fray over this much before their back line
    public float ringWidth = 1.8f;      // of the trodden ground round a house
    public FrontageMixRow[] ringMix = [];
    public float ringScale = 0.3f, lotGap = 0.3f, maxCellStep = 1.2f, maxBelowPad = 0.8f, clearMargin = 0.5f;

    public float broadScale = 0.045f;
    public int bareSurface = 4;
    public float bareBase = 0.2f, bareSlope = 0.35f;
    public int gravelSurface = 2;
    public float gravelBase = 0.3f, gravelSlope = 0.5f;
    public FrontageMixRow[] grassMix = [];
    public float grassScale = 0.11f, shadeScale = 0.27f;

    /// <summary>Profiles count from 1.</summary>
    public bool Profile(int frontage, out FrontageProfile profile)
    {
        profile = profiles?.ElementAtOrDefault(frontage - 1) ?? default;
        return profile.bands is { Length: > 0 };
    }

    /// <summary>The last row takes whatever is left; -1 for an empty mix.</summary>
    public static int Pick(FrontageMixRow[] mix, float noise) =>
        mix is { Length: > 0 } ? mix.FirstOrDefault(row => noise < row.below, mix[^1]).surface : -1;
}
