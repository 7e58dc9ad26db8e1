/*
 * Turns a track's centerline into a small model and hangs it before the area's camera. BuildStage
 * makes the mesh and its material and hands them to ShowModel, which can also be called directly
 * with a ready mesh. ShowModel owns what it is given until ClearStage destroys it, on the next
 * build or when the area is deactivated. The pivot is made on first need and outlives the models
 * hung from it.
 */
using Vantor.Environment;
using Vantor.UI.Race;

namespace Vantor.Places;

/// <summary>The start line before a race, over which a small model of the road can turn.</summary>
public class PreRaceArea : MenuArea
{
    const float LeastScale = 0.01f;

    [Authored(Optional = true)] Node? previewPivot;
    [Authored] float previewScale = 1f, trackDisplaySize = 1.2f;
    [Authored] Vector3 trackOffset;

    Node? previewRoot;
    Mesh? previewMesh;
    Material? previewMaterial;

    /// <summary>What the screen spins, starting from <see cref="TrackStartYaw"/>.</summary>
    public Node? TrackRoot { get; private set; }
    public float TrackStartYaw { get; private set; }

    /// <summary>Unless one is authored, where the model just fits the view.</summary>
    public Node? PreviewPivot => previewPivot ??= AreaCamera == null ? null : PivotBefore(this, "PreRacePreviewPivot", FittingDistance());

    float DisplaySize => MathF.Max(trackDisplaySize, LeastScale);

    public void BuildStage(TrackDefinition track)
    {
        // Cleared before the checks, so a track without a usable centerline leaves an empty stage
        // and not the previous road.
        ClearStage();
        if (PreviewPivot == null || TrackPreviewMeshBuilder.Build(track?.RacedCenterline) is not { } mesh) return;
        float startYaw = TrackPreviewMeshBuilder.ComputeStartAwayYaw(track!.RacedCenterline, mesh.Bounds);
        ShowModel(mesh, TrackPreviewMeshBuilder.CreateFadeMaterial(), startYaw);
    }

    public void BuildTrackOnly(TrackDefinition track) => BuildStage(track);

    /// <summary>Shows a road's model, and takes over its mesh and material.</summary>
    public void ShowModel(Mesh mesh, Material? material, float startYaw)
    {
        ClearStage();
        (previewMesh, previewMaterial) = (mesh, material);
        // Mesh and material are already stored, so even when nothing can be shown the next
        // ClearStage destroys them.
        if (mesh == null || material == null || PreviewPivot == null) return;
        previewRoot = new Node("PreRaceStage", PreviewPivot) { LocalScale = new(MathF.Max(previewScale, LeastScale)) };
        var display = new Node("TrackDisplay", previewRoot) { LocalPosition = trackOffset, LocalScale = new(DisplaySize) };
        (TrackRoot, TrackStartYaw) = (new Node("TrackRoot", display), startYaw);
        // Shifting the mesh by its bounds' centre makes it turn about its own middle when
        // TrackRoot is spun.
        var model = new Node("Mesh", TrackRoot) { LocalPosition = -mesh.Bounds.Center, Layer = Place.SmallThingsLayer };
        model.Add(new MeshRenderer { Mesh = mesh, Material = material });
    }

    public void ClearStage()
    {
        previewRoot.OrNull()?.Active = false;
        previewRoot.OrNull()?.Destroy();
        previewMesh.OrNull()?.Destroy();
        previewMaterial.OrNull()?.Destroy();
        previewRoot = null;
        previewMesh = null;
        previewMaterial = null;
        TrackRoot = null;
        TrackStartYaw = 0f;
    }

    /// <summary>A new node straight ahead of an area's camera, turned to face it.</summary>
    internal static Node PivotBefore(MenuArea area, string name, float distance)
    {
        var (pivot, eye) = (new Node(name, area.Node), area.AreaCamera.Node);
        // Only the camera's heading is used for the turn, so the pivot stays upright even if the
        // camera looks up or down.
        pivot.SetPose(eye.Position + eye.Forward * distance, Turn.AboutUp(Turn.Heading(eye.Forward) + 180f));
        return pivot;
    }

    protected override void OnDeactivated() => ClearStage();

    float FittingDistance()
    {
        float radius = MathF.Abs(trackOffset.X) + 0.75f * DisplaySize;
        if (AreaCamera.orthographic) return 3f * radius;
        // The narrower side of the view decides. With no offset and a size of 1.2 the radius is
        // 0.9: a 60 degree view at least as wide as high gives 0.9 / sin 30° = 1.8, and a narrower
        // one stands the model farther off.
        float narrowerSlope = MathF.Tan(AreaCamera.fieldOfView / 2f * Maths.Deg2Rad) * Maths.Clamp(AreaCamera.Aspect, 0.01f, 1f);
        return radius / MathF.Sin(MathF.Atan(narrowerSlope));
    }
}
