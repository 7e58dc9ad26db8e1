using Vantor.Audio;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Car.Preview;

/// <summary>
/// How a car on show answers to work that was done on it: a band of light runs over it, and it nods on its springs. After work on
/// its engine it revs, too.
/// </summary>
public sealed class WorkFlourish : Component
{
    const float StartSeconds = 0.2f, SweepSeconds = 0.8f, SweepReach = 3.4f, SweepLean = 0.4f;
    const float Kick = -0.5f, SpringStiffness = 190f, SpringRatio = 0.32f, RestSeconds = 1.6f;
    const float RevRise = 0.16f, RevFall = 0.75f, HighestRev = 0.62f;

    static readonly ShaderId SweepId = "_VantorStageSweep", SweepLightId = "_VantorStageSweepLight";
    static readonly Color SweepLight = new(0.5f, 0.7f, 0.76f);

    ProceduralEngineAudio? engine;
    IdleEngineDisplay? idle;
    Node? body;
    Vector3 rest, written;
    BodySpring nod;
    float elapsed;
    bool sweeps, revs;

    /// <summary>It waits until the popup that was paid in has gone.</summary>
    public static void Play(CarController_V2? car, bool revs = false, float afterSeconds = StartSeconds) =>
        Begin(car, afterSeconds, Kick, withSweep: true, revs);

    /// <summary>The car only revs: at idle one cannot hear what an engine or an exhaust is like.</summary>
    public static void LetHear(CarController_V2? car) => Begin(car, StartSeconds, Kick * 0.6f, withSweep: false, withRevs: true);

    /// <summary>The car only nods, as one that has just rolled to a stop.</summary>
    public static void Settle(CarController_V2 car, float afterSeconds) => Begin(car, afterSeconds, Kick * 0.6f, withSweep: false, withRevs: false);

    float RevShare => Maths.Clamp01(elapsed < RevRise ? elapsed / RevRise : 1f - (elapsed - RevRise) / RevFall);

    protected override void OnLateFrame()
    {
        elapsed += Time.UnscaledFrame;
        if (elapsed < 0f) return;
        if (sweeps) ShowSweep(elapsed / SweepSeconds);
        nod.Step(0f, SpringStiffness, BodySpring.Damping(SpringStiffness, SpringRatio), Time.UnscaledFrame);
        PoseBody(nod.Value);
        if (revs) Rev(RevShare);
        if (elapsed > RestSeconds) Enabled = false;
    }

    protected override void OnDisable()
    {
        if (sweeps) ShowSweep(1f);
        PoseBody(0f);
        Rev(0f);
        nod = default;
    }

    static void Begin(CarController_V2? car, float afterSeconds, float kick, bool withSweep, bool withRevs)
    {
        if (!car.IsAlive()) return;
        var flourish = car.Node.GetOrAdd<WorkFlourish>();
        flourish.Enabled = true;
        flourish.FindParts();
        if (flourish.sweeps) flourish.ShowSweep(1f);
        // An engine that is still up goes on from there.
        flourish.elapsed = withRevs && flourish is { revs: true, RevShare: > 0f } ? RevRise * flourish.RevShare : -afterSeconds;
        flourish.nod.Rate = kick;
        flourish.sweeps = withSweep;
        flourish.revs = withRevs;
    }

    void FindParts()
    {
        body ??= Node.FindInChildren<BodyController>()?.Node ?? Node.Find("Body");
        engine = Node.FindInChildren<ProceduralEngineAudio>();
        idle = Node.Get<IdleEngineDisplay>();
    }

    // From the nose to the tail, leaning back like light from overhead tubes.
    void ShowSweep(float share)
    {
        Vector3 ahead = Node.Forward + Vector3.Up * SweepLean;
        float place = Vector3.Dot(ahead, Node.Position) + SweepReach * (1f - 2f * Maths.SmoothStep(share));
        Shader.Globals.Set(SweepId, new Vector4(ahead, place));
        Shader.Globals.Set(SweepLightId, share < 1f ? SweepLight * (1f - share * share) : Color.Clear);
    }

    // A new stance may place the body meanwhile, and then counts as its rest.
    void PoseBody(float height)
    {
        if (!body.IsAlive()) return;
        if (body.LocalPosition != written) rest = body.LocalPosition;
        body.LocalPosition = written = rest + Vector3.Up * height;
    }

    void Rev(float share)
    {
        float rev = HighestRev * Maths.SmoothStep(share);
        engine.OrNull()?.PreviewRev = rev;
        idle.OrNull()?.Rev = rev;
    }
}
