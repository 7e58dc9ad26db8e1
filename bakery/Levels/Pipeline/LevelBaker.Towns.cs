/*
 * Meshes what rests on the finished ground and writes the path and the job places. MeshTowns
 * handles each sector's town and paint through Refresh, which skips unchanged ones, and then
 * builds the open water once for the whole layout. WritePath derives the path first and the jobs
 * from it.
 */
using System.Collections.Concurrent;
using Vantor.Story;

namespace Vantor.Bakery.Levels;

// What lies on the meshed ground: towns, channels, paths, and the water beyond it.
public sealed partial class LevelBaker
{
    /// <summary>What the town's and the paths' meshers met in the sectors that they built.</summary>
    public ConcurrentDictionary<int, FrontageMesher.Stats> TownReports { get; } = [];

    public ConcurrentDictionary<int, GroundPaintMesher.Report> PaintReports { get; } = [];

    /// <summary>None for a level without jobs.</summary>
    public JobPlaces Jobs { get; private set; }

    void MeshTowns()
    {
        uint townStyle = FrontageMesher.StyleHash(data.frontageStyle, data.roadStyle);
        uint paintStyle = GroundPaintMesher.StyleHash(data.stripStyle, data.terrainStyle);
        ForEachSector(sector =>
        {
            SectorBuild record = Build.sectors[sector];
            // Drainage alone is enough for a mesh, as the channels share it with the town. The old
            // hash may stay, since Refresh builds whenever the mesh is null.
            if (data.frontageStyle == null && data.drainage == null) record.frontage = null;
            else MeshTown(sector, record, townStyle);

            if (data.stripStyle == null) record.paint = null;
            else
            {
                Refresh(ref record.paint, ref record.paintHash, GroundPaintMesher.InputHash(Layout, sector, paintStyle),
                    mesh => PaintReports[sector] = GroundPaintMesher.Build(Layout, sector, mesh));
            }
        });
        OpenWaterMesher.Build(Layout);
    }

    void MeshTown(int sector, SectorBuild record, uint styleHash)
    {
        uint hash = FrontageMesher.InputHash(data, record, styleHash);
        // The channels go into the same mesh, so their inputs must be able to trigger its rebuild.
        ChannelMesher.Mix(ref hash, Layout, record);
        Refresh(ref record.frontage, ref record.frontageHash, hash, mesh =>
        {
            var builder = new MeshBuilder();
            TownReports[sector] = FrontageMesher.Build(Layout, ground, sector, builder);
            ChannelMesher.Build(Layout, ground, sector, builder);
            // Pads the four UV sets to one entry per vertex: 100 vertices with 60 entries get 40
            // zeros. An empty builder is left alone.
            for (int set = 0; set < 4 && builder.VertexCount > 0; set++)
            {
                while (builder.Uvs(set).Count < builder.VertexCount) builder.Uvs(set).Add(default);
            }
            builder.WriteTo(mesh);
        });
    }

    void WritePath()
    {
        Path = PathWriter.Write(Layout, OffRoadFloor.Of(Layout, ground));
        Path.sourceHash = Build.levelHash;
        // Needs the path written just above.
        Jobs = JobPlaceWriter.Write(source, Layout, Path);
    }
}
