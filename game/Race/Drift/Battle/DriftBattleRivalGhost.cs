/*
 * Copies a car's visible body as a tree of bare nodes, all drawn with one shared material, and
 * moves that copy along a recorded trace. Build makes it hidden; repeated calls to Play then set
 * pose, front wheels and opacity for the given time. Fade, steering angle and last position carry
 * over from one Play to the next, and Hide resets them so that a later showing starts afresh.
 * Destroy must end it, since the material is not part of the node tree.
 */
using Vantor.Car;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>The rival's car as a pale shell that drives its run again beside the player.</summary>
public sealed class DriftBattleRivalGhost
{
    const string ShaderPath = "Shaders/GhostSingleBlend", ShaderName = "Vantor/Ghost Single Blend", ObjectName = "DriftBattleRivalGhost";
    const float FadeSeconds = 0.4f, PeakReveal = 0.55f, Fill = 1f, Gone = 0.001f, FadeStep = 0.002f;
    const float MaxSteer = 36f, SteerFollow = 360f, ShortestTravel = 0.001f;
    const int Queue = 2470;

    /// <summary>Overtaken, it falls back towards the lens and would lie over the road, for as long as it keeps up. Alongside it stays in sight.</summary>
    const float GoneWithin = 3f, WholeBeyond = 5f;

    static readonly Color Tint = new(0.86f, 0.42f, 0.4f);
    static readonly ShaderId BaseColorId = "_BaseColor", FillId = "_Fill";

    readonly Node root;
    readonly Material shell;
    readonly List<(Node Wheel, Quaternion Straight)> frontWheels = [];
    /// <summary>
    /// An applied fade of -1 lies outside the range of any reveal, so the first Play writes the
    /// shader value.
    /// </summary>
    float fade, appliedFade = -1f, steer;
    Vector3? lastPosition;

    DriftBattleRivalGhost(CarController_V2 car, Node parent, Shader shader)
    {
        shell = new Material(shader) { Name = ObjectName, Queue = Queue };
        shell.Properties.Set(BaseColorId, Tint);
        shell.Properties.Set(CarDitherFade.GhostFadeId, 0f);
        shell.Properties.Set(FillId, Fill);
        root = new Node(ObjectName, parent) { Active = false, LocalScale = car.Node.Scale };
        CopyMesh(car.Node, root);
        CopyChildren(car.Node, root, car.Node);
    }

    /// <returns>Null without a car or the shell's shader.</returns>
    public static DriftBattleRivalGhost? Build(CarController_V2 car, Node parent)
    {
        if (!car.IsAlive()) return null;
        if ((Assets.Load<Shader>(ShaderPath) ?? Shader.Find(ShaderName)) is { } shader) return new DriftBattleRivalGhost(car, parent, shader);
        Log.Warning("[DriftBattle] Ghost shader missing; the rival ghost is off.");
        return null;
    }

    /// <param name="live">The player's run goes on; after it the ghost fades away wherever it is.</param>
    public void Play(DriftBattleRivalTrace trace, float time, bool live, float dt)
    {
        // Fades in and out at the trace's two ends: in a 10 second trace, 0.1 gives 0.25 and 9.8
        // gives 0.5. A time outside the trace gives 0, which hides the ghost.
        float edge = Maths.Clamp01(MathF.Min(time, trace.Duration - time) / FadeSeconds);
        // Once the run is over the fade can only sink, from full to nothing in 0.4 seconds, even
        // if the trace has long to go.
        fade = live ? edge : MathF.Min(edge, Maths.MoveTowards(fade, 0f, dt / FadeSeconds));
        if (fade <= Gone)
        {
            Hide();
            return;
        }
        trace.Sample(time, out Vector3 position, out Quaternion rotation);
        // Forgetting the last position keeps the jump to the new place from being read as travel
        // by SteerWheels.
        if (!root.Active) (root.Active, lastPosition) = (true, null);
        root.SetPose(position, rotation);
        SteerWheels(position, dt);
        float inTheWay = Camera.Main is { } camera ? NearCarFade.Share(camera.Node.Position, root, GoneWithin, WholeBeyond) : 0f;
        float reveal = (1f - inTheWay) * fade * PeakReveal;
        // The comparison is with the value last written, not last computed, so slow changes add up
        // until they are worth a write.
        if (MathF.Abs(reveal - appliedFade) <= FadeStep) return;
        appliedFade = reveal;
        shell.Properties.Set(CarDitherFade.GhostFadeId, appliedFade);
    }

    /// <summary>
    /// The applied fade stays, because it mirrors what the material still holds.
    /// </summary>
    public void Hide()
    {
        fade = steer = 0f;
        lastPosition = null;
        if (root.IsAlive()) root.Active = false;
    }

    public bool TryGetPosition(out Vector3 position)
    {
        bool shown = root.IsAlive() && root.Active;
        position = shown ? root.Position : Vector3.Zero;
        return shown;
    }

    public void Destroy()
    {
        root.OrNull()?.Destroy();
        shell.Destroy();
    }

    /// <summary>The front wheels point where the car is going.</summary>
    void SteerWheels(Vector3 position, float dt)
    {
        Vector3? before = lastPosition;
        lastPosition = position;
        if (before is not { } from || dt <= 0f) return;
        Vector3 travel = (position - from).ProjectOnPlane(root.Up);
        // Under a millimetre the direction means little, so the wheels keep their angle.
        if (travel.Length() < ShortestTravel) return;
        // With the nose 50 degrees off the travel, the target is held to 36. At 60 frames a second
        // the wheels turn 6 degrees a frame, so they need six frames from straight.
        float slip = Maths.ClampSigned(root.Forward.SignedAngle(travel, root.Up), MaxSteer);
        steer = Maths.MoveTowardsAngle(steer, slip, SteerFollow * dt);
        foreach ((Node wheel, Quaternion straight) in frontWheels) wheel.LocalRotation = Turn.AboutUp(steer) * straight;
    }

    /// <summary>
    /// An inactive child is left out with everything below it. Wheels ahead of the car's origin
    /// count as front wheels, and their rotation when copied is the straight one.
    /// </summary>
    void CopyChildren(Node from, Node to, Node car)
    {
        foreach (Node child in from.Children)
        {
            if (!child.Active) continue;
            var copy = new Node(child.Name, to) { Layer = child.Layer };
            copy.LocalPosition = child.LocalPosition;
            copy.LocalRotation = child.LocalRotation;
            copy.LocalScale = child.LocalScale;
            CopyMesh(child, copy);
            if (child.Get<WheelController>() != null && car.PointToLocal(child.Position).Z > 0f) frontWheels.Add((copy, copy.LocalRotation));
            CopyChildren(child, copy, car);
        }
    }

    void CopyMesh(Node from, Node to)
    {
        if (from.Get<MeshRenderer>() is not { Enabled: true } source || !CarDitherFade.BelongsToShell(source)) return;
        if (CarDetail.MeshOf(source, CarDetailLevel.Middle) is not { } mesh) return;
        // One entry for each of the source's material slots, so that every part of the mesh gets
        // the shell.
        to.Add(new MeshRenderer { Mesh = mesh, Materials = [.. Enumerable.Repeat(shell, Math.Max(1, source.Materials.Length))] });
    }
}
