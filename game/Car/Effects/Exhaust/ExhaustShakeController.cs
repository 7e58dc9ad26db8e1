using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>Has an exhaust tremble with its engine, most at the tips. The shader moves it; this tells the shader how.</summary>
public sealed class ExhaustShakeController : Component
{
    static readonly ShaderId AnchorId = "_ExhaustAnchorWS", RightId = "_ExhaustShakeRightWS", UpId = "_ExhaustShakeUpWS";
    static readonly ShaderId AmplitudeId = "_ExhaustShakeAmplitude", DistanceId = "_ExhaustShakeDistance";
    static readonly ShaderId FalloffId = "_ExhaustShakeFalloff", PhaseId = "_ExhaustShakePhase";

    /// <summary>In metres.</summary>
    [Authored] public float idleAmplitude = 0.0008f, redlineAmplitude = 0.012f;

    /// <summary>Shakes a second.</summary>
    [Authored] public float idleFrequency = 9f, redlineFrequency = 24f;

    /// <summary>The share of the revs from which it grows, and how steeply.</summary>
    [Authored] public float shakeRampStart = 0.55f, highRpmRampPower = 2.2f;

    /// <summary>Metres from the anchor within which it shakes fully, and how it dies away beyond.</summary>
    [Authored] public float fullShakeDistance = 1.2f, falloffExponent = 1.45f;

    readonly List<Renderer> shaken = [];
    Node? exhaustAnchor;
    ExhaustController? exhaustController;
    float phase;

    /// <summary>Multiplies the trembling of an idling engine, for cars on show.</summary>
    public float IdleShakeBoost { get; set; } = 1f;

    public float Amplitude { get; private set; }

    protected override int Order => HookOrder.AfterCameras;

    public void Configure(Node anchor)
    {
        exhaustAnchor = anchor;
        exhaustController = Node.FindInParents<ExhaustController>();
        CollectRenderers();
        Write(0f);
    }

    protected override void OnCreate()
    {
        exhaustController ??= Node.FindInParents<ExhaustController>();
        exhaustAnchor ??= Node.Parent;
    }

    protected override void OnFirstFrame()
    {
        CollectRenderers();
        Write(0f);
    }

    protected override void OnLateFrame()
    {
        float revs = ExhaustController.RpmShare(exhaustController.OrNull()?.PresentationSource);
        phase = Repeat(phase + Tau * Time.Frame * Lerp(idleFrequency, redlineFrequency, revs), Tau);
        Write(revs);
    }

    void CollectRenderers()
    {
        if (shaken.Count == 0)
            shaken.AddRange(Node.FindAllInChildren<MeshRenderer>().Where(part => part.Materials.Any(material => material?.Has(AmplitudeId) == true)));
    }

    void Write(float revs)
    {
        if (!exhaustAnchor.IsAlive()) return;
        float ramp = MathF.Pow(shakeRampStart < 1f ? InverseLerp(shakeRampStart, 1f, revs) : 0f, highRpmRampPower);
        Amplitude = Lerp(idleAmplitude * MathF.Max(0f, IdleShakeBoost), redlineAmplitude, ramp);
        foreach (Renderer part in shaken)
        {
            if (!part.IsAlive()) continue;
            PropertyBlock block = part.Block;
            block.Set(AnchorId, exhaustAnchor.Position);
            block.Set(RightId, exhaustAnchor.Right);
            block.Set(UpId, exhaustAnchor.Up);
            block.Set(AmplitudeId, Amplitude);
            block.Set(DistanceId, fullShakeDistance);
            block.Set(FalloffId, falloffExponent);
            block.Set(PhaseId, phase);
        }
    }
}
