/*
 * Lays one soft grid of light on the ground behind the car for the brightest flame its
 * ExhaustController reports. The patch is built on the first frame; after that each late frame
 * either hides it or moves its vertices in the world and recolours them. Heights come from the
 * road near the patch, and where no road is found the car's own height serves.
 */
using Vantor.Environment;

namespace Vantor.Car.Effects;

/// <summary>The light of a car's backfires and nitro on the road behind it: a pool, and in the wet their trembling mirror image.</summary>
public sealed class FlameGroundGlowController : Component
{
    const int Cols = 5, Rows = 5;
    const float LeastEnergy = 0.02f, Strength = 0.6f, Reach = 4f;

    /// <summary>Metres: half the pool's size, and how far behind the pipes its middle lies.</summary>
    const float HalfWidth = 1.7f, HalfLength = 2.1f, Behind = 0.9f;

    static readonly ShaderId WetId = "_Wet";

    /// <summary>
    /// Must stay writable: TryGetFrame stores its hint in this struct, and a readonly field would
    /// lose it and search the whole road each frame.
    /// </summary>
    GroundFx.RoadLink roadLink;
    GroundPatches patch;
    ExhaustController? exhaust;

    protected override int Order => HookOrder.AfterCameras;

    protected override void OnFirstFrame()
    {
        exhaust = Node.FindInChildren<ExhaustController>();
        patch = new GroundPatches("FlameGroundGlow", GroundFx.CreateGlowMaterial(), new GroundPatches.Grid(Cols, Rows, new Rect(0f, 0f, 1f, 1f)));
        patch.Hide();
    }

    protected override void OnLateFrame()
    {
        if (patch == null) return;
        if (exhaust.OrNull()?.BrightestFlame is not { Energy: > LeastEnergy } flame || GroundFx.IsOffScreen(Node.Position, Reach)) patch.Hide();
        else Lay(flame.Node.Position, flame.Hue.WithAlpha(Strength * flame.Energy));
    }

    protected override void OnDisable() => patch?.Hide();

    protected override void OnDestroy() => patch?.Destroy();

    void Lay(Vector3 pipe, Color color)
    {
        Vector3 forward = GroundFx.FlatForward(Node), right = Vector3.Cross(Vector3.Up, forward), center = pipe - forward * Behind;
        bool onRoad = roadLink.TryGetFrame(center.WithY(Node.Position.Y), out GroundFx.RoadFrame frame);
        var vertices = patch.Edit();
        for (int i = 0; i < vertices.Length; i++)
        {
            // Stays 0 without a road. On one, a vertex 0.45 m past the edge keeps half its
            // opacity: (0.45 - 0.75) / (0.15 - 0.75) = 0.5.
            float pastEdge = 0f;
            Vector3 point = center + forward * (HalfLength * GroundPatches.Across(i / Cols, Rows))
                + right * (HalfWidth * GroundPatches.Across(i % Cols, Cols));
            float height = onRoad ? GroundFx.SampleHeight(roadLink.Road, frame, point, out pastEdge) : Node.Position.Y;
            (vertices[i].Position, vertices[i].Color) = (point.WithY(height + GroundFx.GlowLift), color.Faded(GroundFx.EdgeFade(pastEdge)));
        }
        patch.Renderer.Block.Set(WetId, onRoad && WorldRainController.IsRaining ? WorldRainController.RoadWetAt(frame.distance) : 0f);
        patch.Show();
    }
}
