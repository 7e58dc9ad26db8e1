/*
 * Shows the chosen pass as a turning model, drawn by the menu area's camera behind a window of the
 * page. DressStage borrows the camera and must come before SpawnPreview, which needs the area it
 * finds. SpawnPreview builds model, overlay and table under previewRoot, RebuildOverlay lights the
 * chosen stage, and PlaceShape fits the whole to the window on each tick. DestroyPreview and
 * ReturnCamera undo this. The three renderers are set and cleared together with previewRoot, so a
 * null root means that there is no preview.
 */
using Vantor.Places;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using static Vantor.UI.Race.TrackPreviewMeshBuilder;

namespace Vantor.UI.Race;

// The model of the chosen pass, turning in its window with the chosen stage lit.
public sealed partial class TrackSelectionScreenView
{
    const float IdleSpin = 9f, ModelDistance = 3f, LoweredShare = 0.02f, TableWidths = 1.9f;

    static readonly ShaderId TopColorId = ShaderId.Of("_TopColor"), SideColorId = ShaderId.Of("_SideColor");

    [Authored] UiRect shapeWindow;
    [Authored] TurntableDragSurface dragSurface;
    [Authored] Color windowBackground = new(0.047f, 0.125f, 0.212f), stageColor = new(0.05f, 0.95f, 1f);
    [Authored] Color otherPartsTint = new(0.45f, 0.6f, 0.85f);
    [Authored] int previewLayer = 5;
    [Authored] float fitWidth = 0.8f, fitHeight = 0.92f, tiltDegrees = 22f, otherPartsBrightness = 0.42f, stageWidth = 1.6f;

    readonly Turntable turntable = new(IdleSpin);
    TrackSelectionArea? area;
    Camera? areaCamera;
    (CameraClear Clear, Color Background, int Mask) savedCamera;
    Node? previewRoot;
    MeshRenderer? model, overlay, table;
    /// <summary>
    /// The model's colours as its material came with them, kept so that a new tint is applied to
    /// these and not on top of the last tint.
    /// </summary>
    Color baseTop, baseSide;

    public override void Tick()
    {
        // The turntable moves first, because PlaceShape reads its yaw and scale.
        turntable.Tick(Time.UnscaledFrame);
        PlaceShape();
    }

    // The page before fades out on what the camera sees, which must not change once that page has gone.
    public override void DressStage()
    {
        // OnShow calls this too. A second pass would save the borrowed settings as if they were
        // the camera's own, and ReturnCamera would then put back the wrong ones.
        if (areaCamera.IsAlive()) return;
        area = MenuAreaManager.Instance?.Get<TrackSelectionArea>();
        if ((areaCamera = area?.AreaCamera) == null) return;
        savedCamera = (areaCamera.clear, areaCamera.background, areaCamera.layerMask);
        (areaCamera.clear, areaCamera.background, areaCamera.layerMask) = (CameraClear.Color, windowBackground, 1 << previewLayer);
    }

    void ReturnCamera()
    {
        if (areaCamera.IsAlive()) (areaCamera.clear, areaCamera.background, areaCamera.layerMask) = savedCamera;
        areaCamera = null;
    }

    void SpawnPreview(TrackDefinition track)
    {
        DestroyPreview();
        if (area?.PreviewPivot == null || Build(track?.RacedCenterline) is not { } mesh) return;

        previewRoot = new Node("TrackPreview", area.PreviewPivot);
        // Shifting the mesh by its centre makes the model turn about its own middle, and puts its
        // foot half its height below the root, where the table goes.
        model = new Node("Mesh", previewRoot) { LocalPosition = -mesh.Bounds.Center }
            .Add(new MeshRenderer { Mesh = mesh, Material = CreateFadeMaterial() });
        overlay = new Node("StageOverlay", model.Node).Add(new MeshRenderer { Material = CreateOverlayMaterial() });
        Vector3 size = mesh.Bounds.Size;
        table = new Node("Table", previewRoot) { LocalPosition = Vector3.Down * size.Y / 2f }.Add(new MeshRenderer
        {
            Mesh = Shapes.Floor(new Vector2(TableWidths * MathF.Max(size.X, size.Z))),
            Material = new Material(Shader.Find("Vantor/Track Preview Table")),
        });
        // The camera draws this one layer, so the call must follow the last node added to the
        // tree.
        previewRoot.SetLayerOfTree(previewLayer);
        if (model.Material == null)
        {
            DestroyPreview();
            return;
        }
        (baseTop, baseSide) = (model.Material.Properties.GetColor(TopColorId), model.Material.Properties.GetColor(SideColorId));
        RebuildOverlay();
        turntable.Restart(ComputeStartAwayYaw(track!.RacedCenterline, mesh.Bounds));
    }

    /// <summary>
    /// A null stage stands for the full loop: it is passed on as -1 for start and end, and the
    /// white tint gives the model its own colours back. With a stage, the rest of the road is
    /// tinted so that the overlay stands out. Custom races take the direction picked, records the
    /// stage's default.
    /// </summary>
    void RebuildOverlay()
    {
        if (previewRoot == null || !PickingStage) return;
        TrackStageDefinition? stage = FullLoop ? null : SelectionState.SelectedStage;
        bool reversed = PickingForCustom ? CustomRaceSetup.Reversed : stage is { ReversedByDefault: true };
        Color tint = stage == null ? Color.White : otherPartsTint.Brightened(otherPartsBrightness);
        model!.Material!.Properties.Set(TopColorId, baseTop * tint);
        model.Material.Properties.Set(SideColorId, baseSide * tint);

        overlay!.Mesh?.Destroy();
        overlay.Mesh = BuildStageOverlay(
            Track.RacedCenterline, stage?.CenterlineStart ?? -1, stage?.CenterlineEnd ?? -1, reversed, stageColor, Color.White,
            stageWidth * DefaultLineWidth);
    }

    void PlaceShape()
    {
        if (!previewRoot.IsAlive() || !areaCamera.IsAlive()) return;
        (Rect window, Node eye, Node? pivot) = (shapeWindow.ScreenRect, areaCamera.Node, area!.PreviewPivot);
        // The height the camera sees at the model's distance, shared among its pixels, gives world
        // units per pixel. A 60 degree view at distance 3 is about 3.46 high, so 1080 pixels make
        // one about 0.0032.
        float viewHeight = 2f * ModelDistance * MathF.Tan(areaCamera.fieldOfView / 2f * Maths.Deg2Rad);
        float pixel = viewHeight / MathF.Max(1f, areaCamera.PixelRect.Height);
        Ray ray = areaCamera.ScreenToRay(window.Center);
        pivot!.SetPose(
            ray.Origin + ray.Direction * ModelDistance - eye.Up * (window.Height * LoweredShare * pixel),
            Turn.About(eye.Right, -tiltDegrees) * Turn.AboutUp(Turn.Heading(eye.Forward) + 180f));
        // No panel can fade it, so it grows as its window comes into sight.
        float shown = Leaving ? 1f : RootGroup.Alpha;
        // PreviewScale is divided out here and multiplied in again on previewRoot, so it cancels.
        // In a window of 1000 by 500 with the default fits, the lesser of 800 and 460 pixels is
        // the size given to one unit of the model.
        pivot.LocalScale = new Vector3(shown * pixel * MathF.Min(window.Width * fitWidth, window.Height * fitHeight) / area.PreviewScale);
        (previewRoot.LocalRotation, previewRoot.LocalScale) = (Turn.AboutUp(turntable.Yaw), new(area.PreviewScale * turntable.Scale));
    }

    /// <summary>
    /// The meshes and materials were made for this preview, so they are destroyed along with the
    /// nodes. OrNull passes over what is missing or already gone, such as an overlay that was not
    /// given a mesh.
    /// </summary>
    void DestroyPreview()
    {
        if (previewRoot == null) return;
        foreach (MeshRenderer? part in new[] { model, overlay, table })
        {
            part!.Mesh.OrNull()?.Destroy();
            part.Material.OrNull()?.Destroy();
        }
        previewRoot.OrNull()?.Active = false;
        previewRoot.OrNull()?.Destroy();
        previewRoot = null;
        model = null;
        overlay = null;
        table = null;
    }
}
