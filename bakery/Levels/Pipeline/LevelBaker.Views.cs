using Vantor.Track;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelBaker
{
    LevelGameView[] MeshViews()
    {
        Build.views = [.. data.views.Select(MeshView)];
        return [.. Build.views.Zip(data.views, (built, view) => built.ForGame(view, data))];
    }

    ViewBuild MeshView(LevelView view)
    {
        ViewShape shape = ViewLayout.ShapeOf(Layout, view);
        var (start, end) = Layout.Range(view.startNode, view.startOffset, view.endNode, view.endOffset);
        var built = new ViewBuild
        {
            mesh = new Mesh(),
            firstSector = Layout.SectorAt(start),
            lastSector = Layout.SectorAt(end),
            hash = ViewMesher.Hash(shape),
        };
        ViewMesher.Build(shape, built.mesh);
        foreach (ViewArt art in shape.layers)
        {
            built.layers.Add(new Mesh());
            ViewArtMesher.Build(shape, art, built.layers[^1]);
        }
        return built;
    }
}
