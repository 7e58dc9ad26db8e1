namespace Vantor.UI.Hud;

/// <summary>A rear-view mirror without a camera: dark glass, in which the lamps of the two nearest followers glow.</summary>
public sealed partial class RearviewMirrorGraphic : Graphic
{
    public const int MaxPursuers = 2;

    const float PresenceInRate = 3.5f, PresenceOutRate = 2f, TrackRate = 5f, YawTrackRate = 7f, BendSteps = 40f, SeenYaw = 0.01f;

    [Authored] float yawShiftMax = 0.5f;

    readonly PursuerSlot[] slots = [new() { Seed = 17.3f }, new() { Seed = 59f }];
    float viewYawTarget, viewYaw, drawnYaw, time, bend;
    Color skyHigh = GlassTop, skyLow = GlassTop;

    struct PursuerSlot
    {
        public bool TargetPresent;
        public float TargetProximity, TargetLateral, Presence, Proximity, Lateral, Seed;
        public Color Tint, Paint;

        public readonly float Nearness => MathF.Pow(Maths.Clamp01(Proximity), 1.35f);
    }

    /// <summary>The share of the width by which followers shift when the car stands fully across.</summary>
    public float YawShift { get => yawShiftMax; set => yawShiftMax = Maths.Clamp01(value); }

    /// <summary>The hour and the weather tint the glass.</summary>
    public void SetSky(Color high, Color low)
    {
        if (high == skyHigh && low == skyLow) return;
        (skyHigh, skyLow) = (high, low);
        MarkMeshDirty();
    }

    /// <summary>How far the road behind leads to one side, from -1 on the left to 1. It moves in steps, so that the glass seldom changes.</summary>
    public void SetBend(float value)
    {
        float step = MathF.Round(Maths.ClampSigned(value) * BendSteps) / BendSteps;
        if (step == bend) return;
        bend = step;
        MarkMeshDirty();
    }

    public void SetViewYaw(float yaw) => viewYawTarget = Maths.ClampSigned(yaw);

    /// <param name="proximity01">1 is right behind.</param>
    /// <param name="lateral">From -1 on the left to 1.</param>
    public void SetPursuer(int index, float proximity01, float lateral, Color tint)
    {
        if (index is < 0 or >= MaxPursuers) return;
        ref PursuerSlot slot = ref slots[index];
        (slot.TargetPresent, slot.Tint) = (true, tint);
        (slot.TargetProximity, slot.TargetLateral) = (Maths.Clamp01(proximity01), Maths.ClampSigned(lateral));
    }

    public void SetPaint(int index, Color paint) => slots[index].Paint = paint;

    public bool IsShowing(int index) => slots[index].Presence > 0f;

    public void ClearPursuer(int index)
    {
        if (index is >= 0 and < MaxPursuers) slots[index].TargetPresent = false;
    }

    public void ResetState()
    {
        foreach (ref PursuerSlot slot in slots.AsSpan()) (slot.TargetPresent, slot.Presence) = (false, 0f);
        viewYawTarget = viewYaw = bend = 0f;
        MarkMeshDirty();
    }

    public void Animate(float deltaTime)
    {
        time += deltaTime;
        viewYaw = Smooth.Towards(viewYaw, viewYawTarget, YawTrackRate, deltaTime);
        if (MathF.Abs(viewYaw - drawnYaw) > SeenYaw) MarkMeshDirty();
        foreach (ref PursuerSlot slot in slots.AsSpan())
        {
            // Empty glass stands still, but for the road.
            if (slot.Presence > 0f || slot.TargetPresent) MarkMeshDirty();
            if (slot.TargetPresent) Follow(ref slot, deltaTime);
            else slot.Presence = MathF.Max(0f, slot.Presence - PresenceOutRate * deltaTime);
        }
    }

    static void Follow(ref PursuerSlot slot, float deltaTime)
    {
        if (slot.Presence <= 0.001f) (slot.Proximity, slot.Lateral) = (slot.TargetProximity, slot.TargetLateral);
        slot.Presence = MathF.Min(1f, slot.Presence + PresenceInRate * deltaTime);
        slot.Proximity = Smooth.Towards(slot.Proximity, slot.TargetProximity, TrackRate, deltaTime);
        slot.Lateral = Smooth.Towards(slot.Lateral, slot.TargetLateral, TrackRate, deltaTime);
    }
}
