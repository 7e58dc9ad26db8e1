namespace Vantor.Bakery.Levels;

/// <summary>What a marked stretch of a railway is. On a bare one there is track, but no bed.</summary>
public enum RailSpanKind { Bridge, Tunnel, Bare, Hidden }

/// <summary>One railway line, given by the points that it runs through. Metres.</summary>
public sealed class RailLine
{
    public int id;
    public string name = "";
    public int kind;            // in the level's rail style
    public List<RailAnchor> anchors = [];
    public List<RailSpan> spans = [];
    public RailTrain train;
}

/// <summary>A point of a line, either fixed in the world or tied to the road, which it then follows.</summary>
public struct RailAnchor
{
    public bool onRoad;
    public Vector3 position;    // of the rail's top
    public int node;
    public float offset;
    public float lateral;       // from the road's centre line, positive to the right; 0 on a crossing
    public float height;        // of the rail's top above the road there
}

/// <summary>A stretch that begins some metres past an anchor.</summary>
public struct RailSpan
{
    public RailSpanKind kind;
    public int anchor;
    public float offset, length;
    public string name;
}

/// <summary>The train of a line: where a run begins, out of sight, where it ends, and where the player sets it off.</summary>
public struct RailTrain
{
    public bool on;
    public string kind;         // in the catalog; one railcar
    public int cars;
    public int startAnchor;
    public float startOffset;
    public int stationAnchor;
    public float stationOffset;
    public int triggerNode;
    public float triggerOffset, triggerWindow;
    public float cruise, acceleration;
}
