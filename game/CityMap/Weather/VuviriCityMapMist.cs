/*
 * Scatters mist cards over the low ground of one track's terrain. OnLateFrame waits for the
 * presenter, reduces the terrain mesh to a coarse height grid, and has Scatter fill one layer of
 * banks and, given a material, one of puffs. Both layers draw from one seeded random sequence, so
 * changing the number or order of draws moves the mist that follows.
 */
namespace Vantor.CityMap;

/// <summary>Lays banks and puffs of mist into the valleys of one mountain, once.</summary>
public sealed class VuviriCityMapMist : Component
{
    const int HeightGrid = 48, Tries = 8;

    [Authored] VuviriCityMapPresenter presenter;
    [Authored] string trackId = "Dadoruri";
    [Authored] Material bankMaterial;
    [Authored(Optional = true)] Material puffMaterial;
    [Authored] int banks = 60, puffs = 80, seed = 20261105;
    [Authored] Vector2 bankSize = new(160f, 300f), puffSize = new(50f, 90f);
    [Authored] float valleyLimit = 0.5f, lift = 0.3f, coverage = 0.85f;

    readonly List<InstancedCards> layers = [];
    Xorshift chance;
    Bounds tile;

    protected override void OnLateFrame()
    {
        // A filled layer list marks the work as done, so later frames stop here.
        if (layers.Count > 0 || presenter is not { IsBuilt: true } || bankMaterial == null) return;
        VuviriTrackBake? track = presenter.TrackAt(presenter.TrackIndexOf(trackId));
        if (track?.terrainMesh == null)
        {
            Enabled = false;
            return;
        }
        (tile, chance) = (track.terrainMesh.Bounds, new Xorshift((uint)seed));
        float[] ground = [.. Enumerable.Repeat(tile.Min.Y, HeightGrid * HeightGrid)];
        // Each cell keeps its highest vertex, so that mist is not placed by a dip beside a ridge.
        // A cell without vertices stays at the tile's floor.
        foreach (Vector3 point in track.terrainMesh.ReadPositions()) ground[CellOf(point)] = MathF.Max(ground[CellOf(point)], point.Y);
        Scatter(bankMaterial, banks, bankSize, ground);
        if (puffMaterial != null) Scatter(puffMaterial, puffs, puffSize, ground);
    }

    protected override void OnDestroy() => layers.ForEach(layer => layer.Destroy());

    void Scatter(Material material, int count, Vector2 sizes, float[] ground)
    {
        var layer = new InstancedCards(Node, Quad(), material, count);
        for (int i = 0; i < count; i++)
        {
            float size = chance.Range(sizes.X, sizes.Y);
            // The lift grows with the card: size 200 at lift 0.3 sits 60 above the ground.
            layer.Add(presenter.Content.PointToWorld(LowSpot(ground) + Vector3.Up * size * lift), size);
        }
        layer.Show();
        layers.Add(layer);
    }

    Vector3 LowSpot(float[] ground)
    {
        float valleyTop = tile.Min.Y + tile.Size.Y * Maths.Clamp01(valleyLimit);
        // The huge start height guarantees a first attempt, and its spot is taken. The search ends
        // early at a spot within the valley limit, or else returns the lowest one tried.
        var best = new Vector3(float.MaxValue);
        for (int attempt = 0; attempt < Tries && best.Y > valleyTop; attempt++)
        {
            Vector3 spot = tile.Center + tile.Extents * coverage * new Vector3(chance.NextSigned(), 0f, chance.NextSigned());
            if (ground[CellOf(spot)] < best.Y) best = spot.WithY(ground[CellOf(spot)]);
        }
        return best;
    }

    int CellOf(Vector3 point)
    {
        // On a tile 960 wide a cell spans 20, so an offset of 45 falls in cell 2. The far edge
        // gives 48, which the clamp brings back to 47.
        Vector2 cell = (point - tile.Min).XZ / tile.Size.XZ * HeightGrid;
        return Math.Clamp((int)cell.X, 0, HeightGrid - 1) + HeightGrid * Math.Clamp((int)cell.Y, 0, HeightGrid - 1);
    }

    static Mesh Quad()
    {
        // One unit wide and centred, so a card's size is its full width about its position.
        var builder = new MeshBuilder();
        foreach (Vector2 corner in (Vector2[])[new(0f, 0f), new(0f, 1f), new(1f, 1f), new(1f, 0f)])
            builder.AddVertex(new Vector3(corner - new Vector2(0.5f), 0f), uv: corner);
        builder.AddQuad(0, 1, 2, 3);
        return builder.ToMesh("VuviriMistQuad");
    }
}
