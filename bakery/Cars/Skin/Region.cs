namespace Vantor.Bakery.Cars;

/// <summary>What a face of the skin has become. Equal regions run into each other; between others lies a wall or a panel gap.</summary>
public sealed record Region(Finish Finish)
{
    public Panel Panel { get; init; }

    /// <summary>A gap is drawn where two pieces meet at the same depth. Negative pieces exist on the left side only.</summary>
    public int Piece { get; init; }

    /// <summary>Metres below the skin; negative stands proud.</summary>
    public float Depth { get; init; }

    /// <summary>The depth grows from nothing along the frame, making a duct.</summary>
    public bool IsRamp { get; init; }

    /// <summary>How much light an edge catches: 1 on the line along the shoulder.</summary>
    public float Highlight { get; init; }

    /// <summary>The finish of the step between this region and the skin round it.</summary>
    public Finish Wall { get; init; } = Finish.Dark;

    /// <summary>Where patterns, ramps and lenses take their coordinates from.</summary>
    public ChartFrame Frame { get; init; }

    /// <summary>A pane of the cabin. All of them share one frame.</summary>
    public bool IsWindow { get; init; }

    /// <summary>The lamp whose lens this is.</summary>
    public CarStatement Lamp { get; init; }

    public float DepthAt(SkinVertex vertex) => IsRamp ? Depth * Math.Clamp(1 - Frame.Unit(vertex).X, 0, 1) : Depth;
}
