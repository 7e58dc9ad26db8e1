namespace Vantor.Bakery.Levels;

/// <summary>
/// The ground of a whole level, for setting things on it. Each sector is evaluated when it is first asked for; any number
/// of threads may ask at once, inside the level's scope.
/// </summary>
public sealed class LevelGround(LevelLayout layout)
{
    readonly Lazy<GroundProbe>[] probes =
    [
        .. Enumerable.Range(0, layout.Sectors.Count)
            .Select(sector => new Lazy<GroundProbe>(() => TerrainMesher.BeginProbe(layout.Geometry, layout.Context, layout.Data, sector))),
    ];

    /// <summary>None when the level has no terrain style.</summary>
    public GroundProbe OfSector(int sector) => probes[sector].Value;

    /// <summary>
    /// The point of the ground that lies <paramref name="lateral"/> metres out from the centre line. False where there is no
    /// ground: on the road, inside a wall, past the forest edge. The point then has the height of the nearest ground.
    /// </summary>
    public bool PointAt(float along, int side, float lateral, out Vector3 point)
    {
        along = layout.Lap > 0 ? Maths.Repeat(along, layout.Lap) : Maths.Clamp(along, 0, layout.Length);
        if (OfSector(layout.SectorAt(along)) is not { } probe)
        {
            var sample = layout.Geometry.Sample(layout.SampleAt(along));
            point = sample.Beside(side, lateral).AtHeight(sample.position.Y);
            return false;
        }

        bool found = probe.ProbeExact(along, side, lateral, out float height);
        point = probe.PlanPoint(along, side, lateral).WithY(height);
        return found;
    }
}
