/*
 * Draws the guide as one strip of quads whose number of sections is fixed when it is made.
 * SetSection changes only the builder's copy of a section, and Show then writes the builder to the
 * mesh and switches the renderer on, so the sections must be laid before Show is called. When the
 * settings ask for another number of sections, the owner sees it by comparing Sections with
 * SectionsOf and makes a new strip.
 */
using Vantor.Rendering;

namespace Vantor.Track;

/// <summary>The strip of arrows on the road: a small mesh whose cross sections are laid anew each frame.</summary>
sealed class GuideStrip : IDisposable
{
    public const float Invisible = 0.001f;

    const string Name = "Player Racing Line Guide";

    readonly CornerVisualizerSettings settings;
    readonly MeshBuilder builder = new();
    readonly Mesh mesh = new() { Name = Name };
    readonly MeshRenderer renderer;

    public GuideStrip(Node parent, CornerVisualizerSettings settings)
    {
        this.settings = settings;
        Sections = SectionsOf(settings);
        // Each section has two vertices, the left one even and the right one odd. They are only
        // placeholders, clear in colour, so that SetSection can write by index.
        for (int vertex = 0; vertex < 2 * Sections; vertex++)
        {
            builder.AddVertex(Vector3.Zero, uv: Vector2.Zero, color: Color32.Clear);
            builder.Uvs(1).Add(Vector4.UnitY);
        }
        // Joins each section to the next, so 12 sections give 24 vertices and 11 quads. The
        // triangles stay valid as the vertices move.
        for (int left = 0; left < 2 * (Sections - 1); left += 2) builder.AddQuad(left, left + 2, left + 3, left + 1);
        renderer = new Node(Name, parent).Add(new MeshRenderer { Mesh = mesh, Material = MakeMaterial(), Enabled = false });
    }

    public int Sections { get; }

    public static int SectionsOf(CornerVisualizerSettings settings) => Math.Clamp(settings.playerGuideSamples, 12, 64);

    /// <param name="across">One metre to the right along the road's surface.</param>
    public void SetSection(int section, Vector3 centre, Vector3 across, float distance, GuidePlan plan, float opacity)
    {
        var toEdge = across * Math.Max(0.05f, settings.lineWidth / 2f) * (1f + WidthGain(plan.Commit));
        // Counts arrows rather than metres: distance 12 with a spacing of 3 gives 4.
        float along = distance / Math.Max(0.25f, settings.playerGuideArrowSpacing);
        var colour = Color.Lerp(settings.playerGuideLowRequestedCommitColor, settings.playerGuideHighRequestedCommitColor,
            Maths.SmoothStep(plan.Commit));
        // The level direction to the strip's right, sent with the arrow's own direction in the
        // second set of coordinates.
        var heading = new Vector2(across.X, across.Z).Normalized();
        for (int side = 0; side < 2; side++)
        {
            int vertex = 2 * section + side;
            builder.Positions[vertex] = renderer.Node.PointToLocal(centre + Vector3.Up * settings.lineLift + toEdge * (2 * side - 1));
            builder.Uvs(0)[vertex] = new Vector4(new Vector2(side, along) * settings.uvTiling + settings.uvOffset, 0f, 0f);
            builder.Uvs(1)[vertex] = new Vector4(ArrowDirection(plan.AngleDegrees), heading.X, heading.Y);
            // Relevance fades the strip where the choice of line matters little; opacity brings
            // the caller's fades at the ends and over time.
            builder.Colors[vertex] = colour.Faded(plan.Relevance * opacity);
        }
    }

    public void Show()
    {
        builder.WriteTo(mesh);
        renderer.Enabled = true;
    }

    public void Hide() => renderer.Enabled = false;

    public void Dispose()
    {
        // The renderer is switched off first, so that it doesn't go on drawing a destroyed mesh.
        Hide();
        mesh.Destroy();
    }

    /// <summary>The strip widens at once where a slide is first asked for, and then further with it.</summary>
    float WidthGain(float commit)
    {
        float threshold = Maths.Clamp01(settings.playerGuideCommitWidthThreshold);
        if (commit < threshold) return 0f;
        float least = Math.Max(0f, settings.playerGuideCommitMinimumWidthGain);
        // With a threshold of 0.2, a least gain of 0.1 and a full gain of 0.5, a commit of 0.19
        // gives 0, 0.2 gives 0.1, 0.6 gives 0.3 and 1 gives 0.5.
        return Maths.SmoothStep(least, Math.Max(least, settings.playerGuideCommitWidthGain), Maths.InverseLerp(threshold, 1f, commit));
    }

    Vector2 ArrowDirection(float slideDegrees)
    {
        float limit = Math.Abs(settings.arrowMaximumYaw);
        // No slide gives (0, 1), straight along the strip. With a gain of 2 and a limit of 45, a
        // slide of 30 degrees is drawn at 45 rather than 60. A gain below 1 counts as 1, so the
        // arrow shows no less than the slide until the limit.
        var (sin, cos) = MathF.SinCos(Math.Clamp(Math.Max(1f, settings.arrowYawGain) * slideDegrees, -limit, limit) * Maths.Deg2Rad);
        return new Vector2(sin, cos);
    }

    Material MakeMaterial()
    {
        Shader? shader = RuntimeShaderCatalog.Instance?.bridgeArrowStrip ?? Shader.Find("Vantor/Sprite");
        var material = new Material(shader) { Name = "Racing Line Material" };
        material.Properties.Set("_ArrowFill", settings.playerGuideArrowFill);
        material.Properties.Set("_ArrowAspect", ArrowCellAspect(settings.playerGuideArrowSpacing, settings.playerGuideArrowFill));
        return material;
    }

    /// <summary>The width of one arrow by its length.</summary>
    float ArrowCellAspect(float tile, float fill)
    {
        var tiling = Vector2.Max(Vector2.Abs(settings.uvTiling), new Vector2(1e-4f));
        return settings.lineWidth / tiling.X / Math.Max(1e-4f, Math.Max(0.01f, tile) * Maths.Clamp01(fill) / tiling.Y);
    }
}
