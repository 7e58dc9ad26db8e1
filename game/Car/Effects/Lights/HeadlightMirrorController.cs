using Vantor.Environment;
using Vantor.Rendering;

namespace Vantor.Car.Effects;

/// <summary>The headlights' mirror images on a wet road, which run out towards whoever looks the car in the face.</summary>
public sealed class HeadlightMirrorController : Component
{
    const int Cols = 4, Rows = 6, LampCount = 2;
    const float Strength = 0.3f, LeastWet = 0.05f, Reach = 9f;

    /// <summary>Metres: half an image's width, how far before the lamp it begins, and the least and greatest half of its length.</summary>
    const float HalfWidth = 0.34f, Begin = 0.2f, Shortest = 1.5f, Longest = 9f;

    /// <summary>Half its length, in metres, for an eye that is as far away as it is high above the lamp's mirror image.</summary>
    const float Length = 0.9f;

    /// <summary>How far the mirror image lies below its lamp.</summary>
    const float ImageDepth = 1.2f;

    /// <summary>The least height over the image. For a lower lens the light would run on behind it.</summary>
    const float LeastHeight = 2.1f;

    /// <summary>How far the car must face the camera, as a cosine, for the first and for the full light.</summary>
    const float FirstFacing = 0.25f, FullFacing = 0.7f;

    static readonly ShaderId WetId = "_Wet";
    static readonly Color Light = new(1f, 0.93f, 0.78f);

    readonly Vector3[] lamps = new Vector3[LampCount];
    GroundFx.RoadLink roadLink;
    GroundPatches patches;
    VantorHeadlightEmitter? beam;
    float opacityScale = 1f;

    protected override int Order => HookOrder.AfterCameras;

    public void SetOpacityScale(float scale) => opacityScale = Maths.Clamp01(scale);

    protected override void OnFirstFrame()
    {
        beam = Node.FindInChildren<VantorHeadlightEmitter>();
        if (Node.FindDescendant("HeadLightAnchors") is not { ChildCount: >= LampCount } anchors) return;
        Vector3[] places = [.. anchors.Children.ToArray().Select(lamp => Node.PointToLocal(lamp.Position)).OrderBy(place => place.X)];
        (lamps[0], lamps[1]) = (places[0], places[^1]);
        var grid = new GroundPatches.Grid(Cols, Rows, new Rect(0f, 0f, 1f, 1f));
        patches = new GroundPatches("HeadlightMirror", GroundFx.CreateGlowMaterial(), grid, grid);
        patches.Hide();
    }

    protected override void OnLateFrame()
    {
        if (patches == null) return;
        patches.Hide();
        if (opacityScale <= 0f || !WorldRainController.IsRaining || beam is not { IsIlluminating: true } || Camera.Main is not { } camera) return;
        Vector3 toCamera = (camera.Node.Position - Node.Position).Flat;
        float facing = Vector3.Dot(GroundFx.FlatForward(Node), toCamera.NormalizedOr(Vector3.Zero));
        if (facing > FirstFacing && !GroundFx.IsOffScreen(Node.Position, Reach))
            Lay(camera.Node.Position, Strength * opacityScale * Maths.InverseLerp(FirstFacing, FullFacing, facing));
    }

    protected override void OnDisable() => patches?.Hide();

    protected override void OnDestroy() => patches?.Destroy();

    void Lay(Vector3 eye, float strength)
    {
        if (!roadLink.TryGetFrame(Node.Position, out GroundFx.RoadFrame frame)) return;
        float wet = WorldRainController.RoadWetAt(frame.distance);
        if (wet < LeastWet) return;

        var vertices = patches.Edit();
        for (int lamp = 0; lamp < LampCount; lamp++)
        {
            Vector3 place = Node.PointToWorld(lamps[lamp]), way = (eye - place).Flat;
            Vector3 toEye = way.NormalizedOr(Node.Forward), right = Vector3.Cross(Vector3.Up, toEye);
            float eyeHeight = MathF.Max(eye.Y - place.Y + ImageDepth, LeastHeight);
            float halfLength = Maths.Clamp(way.Length() / eyeHeight * Length, Shortest, Longest);
            Vector3 center = place + toEye * (Begin + halfLength);
            for (int i = 0; i < Cols * Rows; i++)
            {
                // In a hairpin the road before the car is not where its own place lets one expect it.
                Vector3 middle = center + toEye * (halfLength * GroundPatches.Across(i / Cols, Rows));
                if (i % Cols == 0) roadLink.TryGetFrame(middle, out frame);
                Vector3 point = middle + right * (HalfWidth * GroundPatches.Across(i % Cols, Cols));
                float height = GroundFx.SampleHeight(roadLink.Road, frame, point, out float pastEdge);
                ref GroundVertex vertex = ref vertices[lamp * Cols * Rows + i];
                (vertex.Position, vertex.Color) =
                    (point.WithY(height + GroundFx.GlowLift), Light.WithAlpha(strength * wet * GroundFx.EdgeFade(pastEdge)));
            }
        }
        patches.Renderer.Block.Set(WetId, wet);
        patches.Show();
    }
}
