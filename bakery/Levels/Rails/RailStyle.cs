namespace Vantor.Bakery.Levels;

/// <summary>The looks of railway that a level may use, and what its checks allow. Metres.</summary>
public sealed class RailStyle : Asset
{
    public RailKind[] kinds = [];

    /// <summary>The rail eases onto the road's surface over this much on either side of a crossing.</summary>
    public float crossingBlend = 6f;

    /// <summary>A kind of the catalog that carries the rails over the asphalt, and its length.</summary>
    public string deck = "";
    public float deckLength = 2f;

    public float minRadius = 60f, maxGrade = 0.04f, roadClearance = 2f, tunnelCover = 4.5f;

    public RailKind Kind(int index) => kinds.ElementAtOrDefault(index);
}

/// <summary>One look of railway.</summary>
public struct RailKind
{
    public string name;
    public float gauge;
    public string segment;          // a kind of the catalog: the piece of track that is bent along the line
    public float segmentLength;
    public float bedWidth;
    public float bedDrop;           // from the rail's top down to the bed
    public int bedStrip;            // in the level's strip style; -1 for no bed
    public int slices;              // cuts across a piece on a curve
    public float straightRadius;    // on a wider curve a piece stays whole
    public RailSideRun[] sideRuns;
    public Color debugColour;
}

/// <summary>A row of modules beside the track.</summary>
public struct RailSideRun
{
    public string kind;
    public float step;              // metres of line a module
    public float lateral;
    public int side;                // -1 left, 1 right of the line's direction; 0 on the road's side
}
