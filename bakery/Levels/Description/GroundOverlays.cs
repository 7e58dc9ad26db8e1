namespace Vantor.Bakery.Levels;

/// <summary>A path or bed drawn on the ground beside the road.</summary>
public struct GroundStrip
{
    public string name;
    public int kind, side;
    public List<StripPoint> points;
    public bool fromEdge;
    public float width, fade, mouthFlare, mouthLength, tipFade, bed, sink;
}

public struct StripPoint
{
    public int node;
    public float offset, lateral;
}

/// <summary>A lake or river, given by its outline in plan and the height of its surface.</summary>
public struct WaterBody
{
    public string name;
    public int kind;
    public float level;
    public Vector2[] outline;
    public float shoreWidth, depth;
    public bool carve;
    public float keepFromRoad;
    public bool distant;            // far below the road, where a view draws it
}

/// <summary>A local raise or dip of the ground.</summary>
public struct TerrainSculpt
{
    public string name;
    public int node;
    public float offset;
    public int side;
    public float lateral, height, radius, hardness;
}

/// <summary>A drainage channel of one of the level's presets, beside the road or across it.</summary>
public struct RoadChannel
{
    public string preset;
    public int side, startNode, endNode;
    public float startOffset, endOffset;
    public float setBack;       // from the asphalt's edge
}
