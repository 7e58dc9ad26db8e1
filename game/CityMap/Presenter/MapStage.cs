namespace Vantor.CityMap;

/// <summary>One stage on the map: how it meets the others, and how much of it the player may see.</summary>
sealed class MapStage(int index, VuviriStageBake bake, MapTrack track)
{
    public const float JunctionDistance = 60f, CoverDistance = 10f;

    const float MetresPerControlPoint = 8f;

    /// <summary>The stages that cover all of this one, and those on which its start and its end lie.</summary>
    public readonly List<MapStage> ContainedBy = [], StartJoins = [], EndJoins = [];

    public MeshRenderer Renderer;
    public string? Region;

    /// <summary>The ribbon's texture V at its start and end, and the V over which the road fades into a lock.</summary>
    public float StartV, EndV, FadeV;

    /// <summary>Shown: open, and seen or being revealed. Drawn: shown, and not within another that is.</summary>
    public bool Open, Seen, Shown, Drawn, RenderDrawn;

    public bool InGroup, NewSpan;

    /// <summary>The shares of the stage between which a reveal begins to trace it.</summary>
    public float SpanFrom, SpanTo;

    public int MaskRoad = -1;

    public int Index => index;
    public VuviriStageBake Bake => bake;
    public MapTrack Track => track;
    public Vector3[] Line => bake.polyline;
    public TrackStageDefinition? Definition => track.Definition?.Stages.FirstOrDefault(stage => stage.Id == bake.stageId);

    /// <summary>Where the stage begins and ends on the real road, in metres.</summary>
    public (float Start, float End)? Stations =>
        Definition is { CenterlineStart: >= 0 and var first, CenterlineEnd: var last } && first < last
        && last < track.CenterlineMetres.Length
            ? (track.CenterlineMetres[first], track.CenterlineMetres[last])
            : null;

    public float Metres
    {
        get
        {
            if (Stations is var (start, end)) return end - start;
            return Definition is { } stage
                ? Math.Max(0, stage.EndControlPointIndex - stage.StartControlPointIndex) * MetresPerControlPoint
                : 0f;
        }
    }

    public float ShareAt(float station) => Stations is var (start, end) ? Maths.InverseLerp(start, end, station) : 0f;

    public Vector3 PointAt(float share)
    {
        float place = Maths.Clamp01(share) * (Line.Length - 1);
        int before = Math.Min((int)place, Line.Length - 2);
        return Vector3.Lerp(Line[before], Line[before + 1], place - before);
    }

    public int IndexAt(float share) => (int)MathF.Round(Maths.Clamp01(share) * (Line.Length - 1));

    public ReadOnlySpan<Vector3> Samples(float from, float to)
    {
        int last = Line.Length - 1, first = Math.Clamp(Maths.FloorToInt(from * last), 0, last);
        return Line.AsSpan(first..(Math.Clamp(Maths.CeilToInt(to * last), first, last) + 1));
    }

    public bool Near(Vector3 point, float distance)
    {
        if (!bake.bounds.Grown(distance).Contains(point)) return false;
        foreach (Vector3 own in Line)
            if (Vector3.DistanceSquared(own, point) < distance * distance) return true;
        return false;
    }

    public void ReadRibbon()
    {
        Vector4[] uvs = bake.mesh.Read(VertexChannel.Uv0);
        (StartV, EndV) = (uvs.Min(uv => uv.Y), uvs.Max(uv => uv.Y));
        FadeV = (EndV - StartV) * MathF.Min(JunctionDistance / MathF.Max(bake.length, 1f), 0.25f);
    }

    public void Meet(MapStage other)
    {
        if (other == this || Line.Length < 2) return;
        if (other.Near(Line[0], JunctionDistance)) StartJoins.Add(other);
        if (other.Near(Line[^1], JunctionDistance)) EndJoins.Add(other);
        IEnumerable<Vector3> probes = Line.Where((_, i) => i % 3 == 0).Append(Line[^1]);
        if (bake.length <= other.Bake.length + CoverDistance && probes.All(point => other.Near(point, CoverDistance)))
            ContainedBy.Add(other);
    }

    /// <summary>Of two that cover each other, the first is drawn.</summary>
    public bool IsHiddenBy(MapStage cover) => cover.Shown && !(cover.ContainedBy.Contains(this) && index < cover.Index);
}
