using Vantor.Track;

namespace Vantor.Bakery.Levels;

public sealed partial class LevelBaker
{
    /// <summary>Seen from half a kilometre and more. Its fade must not spread along it.</summary>
    static readonly MeshThinner.Tolerance FarPicture = new(Surface: 0.5f, Outline: 0.5f, Uv: 0.004f, Uv1: 0.04f);

    /// <summary>So far on either side of its stretch a view still counts as seen: it shows past a bend before the road there does.</summary>
    const float ViewLead = 200f;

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
            firstSector = Layout.SectorAt(start - ViewLead),
            lastSector = Layout.SectorAt(end + ViewLead),
            hash = ViewMesher.Hash(shape),
        };
        ViewMesher.Build(shape, built.mesh);
        foreach (ViewArt art in shape.layers)
        {
            var layer = new Mesh();
            ViewArtMesher.Build(shape, art, layer);
            built.layers.Add(MeshThinner.Thinned(layer, 0, FarPicture));
        }
        return built;
    }
}
