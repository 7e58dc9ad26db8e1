using Vantor.Rendering;

namespace Vantor.Environment;

/// <summary>A sign or marker that shines back when a headlight's beam reaches it.</summary>
public sealed class HeadlightReactiveUnlit : Component
{
    const float FadeSpeed = 8f, LeastUnlit = 0.001f;

    static readonly ShaderId UnlitBlendId = "_UnlitBlend";

    /// <summary>What shines; when none is named, everything below this node whose material can.</summary>
    [Authored] public Renderer[] targetRenderers = [];

    /// <summary>The place that must be lit, and the way it looks; without one, this node.</summary>
    [Authored(Optional = true)] public Node facingTransform;

    [Authored] public bool applyMaterialBlend = true;
    [Authored] public bool requireFrontFacing;
    [Authored] public float minimumFrontDot = 0.15f;
    [Authored] public float reactionDistance = 50f;

    /// <summary>How much wider than its beam a headlight is for this sign.</summary>
    [Authored] public float beamAngleMultiplier = 2f;

    /// <summary>Cards that glow with it; their colour comes from here.</summary>
    [Authored] public Renderer[] glowSpriteRenderers = [];
    [Authored] public Color glowColor = Color.White;
    [Authored] public float glowIntensity = 2f, glowAlpha = 0.35f;

    float targetUnlit, lastAppliedUnlit = -1f;
    bool setupComplete;

    public float CurrentUnlit { get; private set; }

    Node Facing => facingTransform.OrNull() ?? Node;

    /// <summary>True when what it should show has changed.</summary>
    public bool ManagedEvaluate()
    {
        targetUnlit = 0f;
        for (int beam = 0; beam < VantorHeadlightManager.BeamCount; beam++)
            if (TryEvaluateBeam(VantorHeadlightManager.BeamAt(beam), out float score)) targetUnlit = Math.Max(targetUnlit, score);
        return !Maths.Approximately(targetUnlit, CurrentUnlit);
    }

    /// <summary>True while it is still fading.</summary>
    public bool ManagedAnimate(float seconds)
    {
        Apply(CurrentUnlit = Maths.MoveTowards(CurrentUnlit, targetUnlit, FadeSpeed * seconds));
        return !Maths.Approximately(CurrentUnlit, targetUnlit);
    }

    public void Apply(float unlit)
    {
        if (Math.Abs(unlit - lastAppliedUnlit) < LeastUnlit) return;
        lastAppliedUnlit = unlit;
        foreach (var renderer in targetRenderers)
        {
            if (!renderer.IsAlive()) continue;
            if (unlit > LeastUnlit) renderer.Block.Set(UnlitBlendId, unlit);
            else renderer.Block.Remove(UnlitBlendId);
        }
        foreach (var glow in glowSpriteRenderers)
        {
            if (!glow.IsAlive()) continue;
            glow.Block.Set("_Color", new Color(glowColor.Rgb * glowIntensity, unlit * glowAlpha));
            glow.Enabled = unlit * glowAlpha > LeastUnlit;
        }
    }

    /// <param name="score">How strongly the beam lights it, from 0 to 1.</param>
    public bool TryEvaluateBeam(in VantorHeadlightManager.Beam beam, out float score)
    {
        score = 0f;
        float reach = Math.Min(reactionDistance, beam.range);
        var way = Facing.Position - beam.position;
        float distance = way.Length();
        if (beam.energy <= 0f || reach <= 0f || distance <= 0.01f || distance > reach) return false;
        way /= distance;

        float widened = Math.Min(beamAngleMultiplier * MathF.Acos(Maths.ClampSigned(beam.cosOuter)), Maths.Pi);
        float cone = beamAngleMultiplier > 0f ? MathF.Cos(widened) : beam.cosOuter, along = Vector3.Dot(way, beam.axis);
        if (along <= cone) return false;
        float front = 1f;
        if (requireFrontFacing)
        {
            float facing = -Vector3.Dot(way, Facing.Forward);
            if (facing <= minimumFrontDot) return false;
            front = Maths.InverseLerp(minimumFrontDot, 1f, facing);
        }
        score = front * (1f - distance / reach) * Maths.InverseLerp(cone, 1f, along);
        return score > 0f;
    }

    protected override void OnCreate() => SetUp();

    protected override void OnEnable()
    {
        SetUp();
        (CurrentUnlit, targetUnlit, lastAppliedUnlit) = (0f, 0f, -1f);
        HeadlightReactiveUnlitManager.Register(this);
        Apply(0f);
    }

    protected override void OnDisable() => HeadlightReactiveUnlitManager.Unregister(this);

    void SetUp()
    {
        if (setupComplete) return;
        setupComplete = true;
        if (!applyMaterialBlend) targetRenderers = [];
        else if (targetRenderers.Length == 0)
        {
            var all = Node.FindAllInChildren<Renderer>().Where(renderer => !glowSpriteRenderers.Contains(renderer)).ToArray();
            var able = Array.FindAll(all, renderer => Array.Exists(renderer.Materials, material => material?.Has(UnlitBlendId) == true));
            targetRenderers = able.Length > 0 ? able : all;
        }
    }
}
