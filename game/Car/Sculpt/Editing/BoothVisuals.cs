/*
 * Keeps the booth's overlay in step with an editing session. Bind checks its arguments, takes the
 * session and prepares a private line material; each Tick then places the lines on the car, passes
 * changed data to the shader and sets the arrows. The last uploaded version and selection are
 * remembered, so unchanged control values and line numbers aren't sent again. Hide drops the
 * session, after which Tick does nothing until the next Bind.
 */
namespace Vantor.BodySculpt;

/// <summary>
/// Draws a body's lines over the car while it is shaped, marks what a pull would move, and shows the arrows to pull by. The lines bend
/// with the body through the same shader code.
/// </summary>
public sealed class BoothVisuals : Component
{
    /// <summary>
    /// SideStrip is half the width of a middle band in the car's own space: a camera at X = 0.03
    /// counts as side 0, at 0.2 as 1 and at -0.2 as -1.
    /// </summary>
    const float SideStrip = .05f, WholeLine = .9999f, MarkerScale = .12f, UnscaledSquared = 1e-5f;

    static readonly ShaderId SelectedLineId = "_BSSelectedLine", ActiveHandleId = "_BSActiveHandle", SelectionCenterId = "_BSSelectionCenter";
    static readonly ShaderId SelectionRadiusId = "_BSSelectionRadius", FullSelectionId = "_BSFullSelection", ViewSideId = "_BSViewSide";

    [Authored] MeshRenderer featureLines;
    [Authored] Node gizmoAxes, normalFallback;
    [Authored] Material exclusiveLineMaterial, exclusiveGizmoMaterial;

    readonly Vector4[] upload = new Vector4[RigAsset.Capacity];

    EditSession session;
    Interaction interaction;
    Camera view;
    Node root;
    Material lineMaterial;
    /// <summary>
    /// Null stands for nothing uploaded yet. Bind sets both back to null, so its first Tick uploads
    /// even if the new session has the same numbers.
    /// </summary>
    uint? version;
    int? selection;

    /// <exception cref="InvalidOperationException">One of the arguments is missing, or the overlay hangs below something scaled.</exception>
    public void Bind(EditSession editSession, Interaction input, Camera camera, Node rigRoot)
    {
        // Both checks run before any field changes, so a failed Bind leaves an earlier session in
        // place.
        if (editSession == null || input == null || camera == null || rigRoot == null)
            throw new InvalidOperationException("Wire the booth visual references and provide an active session, input, camera and car root.");
        foreach (Node overlay in (Node[])[featureLines.Node, gizmoAxes, normalFallback]) RequireUnscaledParent(overlay);
        session = editSession;
        interaction = input;
        view = camera;
        root = rigRoot;
        (version, selection) = (null, null);
        if (lineMaterial == null)
        {
            // Works on a copy, so the authored material keeps its values. It is made once, reused
            // by later calls and destroyed with the component.
            lineMaterial = exclusiveLineMaterial.Copy();
            lineMaterial.Name = exclusiveLineMaterial.Name + " (Instance)";
        }
        lineMaterial.SetKeyword(RenderBinding.FourKeyword, session.State.Rig.influences == InfluenceCount.Four);
        lineMaterial.Properties.Set(RenderBinding.EnabledId, 1);
        (featureLines.Mesh, featureLines.Material, featureLines.Enabled) = (session.Asset.lineMesh, lineMaterial, true);
        Tick();
    }

    public void Tick()
    {
        if (session == null) return;
        featureLines.Node.SetPose(root.Position, root.Rotation);
        // The car's scale becomes a local scale here, so a scaled parent would multiply it a
        // second time; RequireUnscaledParent rules that out.
        featureLines.Node.LocalScale = root.Scale;
        float side = root.PointToLocal(view.Node.Position).X;
        lineMaterial.Properties.Set(ViewSideId, side > SideStrip ? 1 : side < -SideStrip ? -1 : 0);
        if (session.State.ChangeVersion != version)
        {
            session.State.CopyTo(upload);
            lineMaterial.Properties.Set(RenderBinding.ControlsId, upload);
            version = session.State.ChangeVersion;
        }
        if (interaction.SelectedFeature != selection)
        {
            selection = interaction.SelectedFeature;
            lineMaterial.Properties.Set(SelectedLineId, interaction.SelectedFeature);
        }
        // Runs on every tick, because the place, radius and strength can change while the same
        // line stays selected.
        if (interaction.SelectedFeature >= 0) MarkSelection();
        PlaceGizmo(interaction.Pose());
    }

    public void Hide()
    {
        // The line material stays for the next Bind.
        featureLines.Enabled = gizmoAxes.Active = normalFallback.Active = false;
        (session, interaction) = (null!, null!);
    }

    // The booth may open straight on a body.
    protected override void OnCreate()
    {
        // Bind may have run before this, and hiding now would undo it.
        if (session == null) Hide();
    }

    protected override void OnDestroy() => lineMaterial?.Destroy();

    static void RequireUnscaledParent(Node overlay)
    {
        // The limit is on the squared distance over three axes: a scale of 1.001 on each gives
        // 0.000003 and passes, 1.002 gives 0.000012 and throws. A node without a parent passes.
        if (overlay.Parent is { } parent && Vector3.DistanceSquared(parent.Scale, Vector3.One) > UnscaledSquared)
            throw new InvalidOperationException("Booth 3D overlays must have unscaled parents, not live below a scaled UI Canvas or car.");
    }

    void MarkSelection()
    {
        Feature line = session.Asset.features[interaction.SelectedFeature];
        // Turns a vertex-based coordinate into a length: 2.5 is halfway from vertex 2 to 3, so
        // with lengths 0.4 and 0.6 there it gives 0.5.
        lineMaterial.Properties.Set(SelectionCenterId, line.LengthAt(interaction.SelectedPathCoordinate));
        lineMaterial.Properties.Set(SelectionRadiusId, interaction.SelectionRadius);
        lineMaterial.Properties.Set(FullSelectionId, interaction.SelectionStrength >= WholeLine ? 1 : 0);
    }

    void PlaceGizmo(in GizmoPose pose)
    {
        (gizmoAxes.Active, normalFallback.Active) = (pose.visible, pose.visible && pose.normalFallback);
        if (!pose.visible) return;
        gizmoAxes.SetPose(pose.position, Quaternion.Identity);
        gizmoAxes.LocalScale = new Vector3(pose.worldScale);
        if (pose.normalFallback)
        {
            // The handle is a screen point without a depth, so it borrows that of the arrows. The
            // marker then lies as deep in the view as they do, and takes the camera's rotation to
            // face it.
            float depth = view.WorldToViewport(pose.position).Z;
            normalFallback.SetPose(view.ViewportToWorld(new Vector3(view.ScreenToViewport(pose.normalHandle), depth)), view.Node.Rotation);
            normalFallback.LocalScale = new Vector3(MarkerScale * pose.worldScale);
        }
        exclusiveGizmoMaterial.Properties.Set(ActiveHandleId, (int)interaction.ActiveHandle);
    }
}
