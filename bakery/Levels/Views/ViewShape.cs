namespace Vantor.Bakery.Levels;

/// <summary>A backdrop view, laid out in the world: a wall that stands along a far curve, and a floor from there to a nearer line.</summary>
public sealed class ViewShape
{
    /// <summary>The points of the far curve, of which only the plan counts, and the wall's height above the floor at each.</summary>
    public Vector3[] control;
    public float[] heights;

    /// <summary>Where the floor begins.</summary>
    public Vector3[] wallLine;

    public float floorY;
    public bool floorWater;
    public int floorKind;
    public float floorShift;
    public Color wall, floor;
    public LevelGeometry road;

    /// <summary>From where the painted layers are in proportion.</summary>
    public Vector3 eye, forward;

    public ViewArt[] layers = [];
}

/// <summary>A strip of a repeating picture that hangs along a view's far curve. Its angles are degrees, seen from the view's eye.</summary>
public record struct ViewArt
{
    /// <summary>How high its top edge stands, how much one picture covers, and where the middle of one lies.</summary>
    public float top, width, offset;

    /// <summary>Metres by which it stands before the curve.</summary>
    public float inset;

    public float fadeSides, haze, aspect, nightLights;

    /// <summary>The share of its height over which it fades out at the top.</summary>
    public float fadeTop;
    public Color tint;
}
