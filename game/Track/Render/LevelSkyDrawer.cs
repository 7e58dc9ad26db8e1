namespace Vantor.Track;

/// <summary>Draws the six layers of a level's sky. Their shaders keep them round the camera, so they are never culled.</summary>
public sealed class LevelSkyDrawer
{
    readonly MeshRenderer[] renderers;

    LevelSkyDrawer(MeshRenderer[] renderers) => this.renderers = renderers;

    public static LevelSkyDrawer Create(Node parent) => new([.. Enum.GetValues<SkyLayer>()
        .Select(layer => new Node(layer.ToString(), parent).Add(new MeshRenderer { Enabled = false, IsNeverCulled = true }))]);

    /// <param name="solo">The one layer to draw, or -1 for all.</param>
    public void Show(LevelSky? sky, LevelLook? look, int solo = -1)
    {
        foreach (var layer in Enum.GetValues<SkyLayer>())
        {
            var renderer = renderers[(int)layer];
            renderer.Mesh = look == null ? null : sky?.Shape(layer, look);
            renderer.Material = look?.Material(layer);
            renderer.Enabled = renderer.Mesh != null && renderer.Material != null && (solo < 0 || solo == (int)layer);
        }
    }

    public void Count(out int draws, out int vertices)
    {
        var drawn = Array.FindAll(renderers, renderer => renderer.Enabled);
        (draws, vertices) = (drawn.Length, drawn.Sum(renderer => renderer.Mesh!.VertexCount));
    }
}
