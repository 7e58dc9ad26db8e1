/*
 * Ties the strapped car to the shared payload life cycle and decides when it is slipping or lost.
 * OnBind validates, links the proxy body to the visible mount, cuts the straps and spawns the car;
 * OnResetForAttempt and OnLoaded both start from ResetLoad. While the load runs,
 * CheckCompletedStep turns the proxy's pose into a supported share, feeds the loss gate and keeps
 * the timers behind RiskCue.
 */
namespace Vantor.Story;

/// <summary>A customer's car, strapped to the flatbed. It is lost only when it leaves the deck, whatever has snapped.</summary>
public sealed partial class FlatbedPayload : WorkshopPayload
{
    const float WarnSeconds = 0.8f, FallDebounce = 0.1f, LeastOutwardMotion = 0.05f;

    // At a crawl the load counts double, at speed about half.
    [Authored] float lowSpeedGain = 2f, highSpeedGain = 0.55f;
    [Authored] float gainLowSpeed = 8f, gainHighSpeed = 28f;
    [Authored] float loadedPower = 0.6f, loadedTopSpeed = 0.85f;

    // The wheels' footprint and the bodywork, from the car's centre of mass.
    [Authored] Vector3 supportPatchCenter = new(0f, -0.47f, -0.07f);
    [Authored] Vector2 supportPatchHalf = new(0.68f, 1.28f);
    [Authored] Vector3 lossBoxCenter = new(0f, 0.1f, 0f), lossBoxHalf = new(0.84f, 0.57f, 2.04f);
    [Authored] float warnSupport = 0.65f, unsafeSupport = 0.2f, unsafeSeconds = 0.25f;

    CargoLossGate gate;
    float warnHold;

    public override WorkshopJobKind Kind => WorkshopJobKind.RoadsideRecovery;
    /// <summary>
    /// A slipping car outranks a straining strap, and a lost one shows no cue.
    /// </summary>
    public override string? RiskCue => Lost ? null : warnHold > 0f ? "CAR SLIPPING" : AnyStrapStrains ? "STRAP STRAIN" : null;

    /// <summary>The share of the footprint that stands on the deck.</summary>
    public float Support01 { get; private set; } = 1f;

    protected override float LoadedPowerScale => loadedPower;
    protected override float LoadedTopSpeedScale => loadedTopSpeed;

    public override void CheckCompletedStep(float dt)
    {
        if (!Loaded || !Running || !BodyPose(0, out Vector3 center, out Quaternion rotation)) return;
        // The overlap and the gate both expect a pose measured from the deck's centre.
        center -= rig.DeckCenter;
        Support01 = CargoSupportGeometry.OverlapFraction(center, rotation, supportPatchCenter, supportPatchHalf, rig.DeckHalf);

        Vector2 patch = (center + rotation * supportPatchCenter).XZ;
        // Low support alone is not enough: the middle of the footprint must also be past an edge.
        bool hangsOff = (MathF.Abs(patch.X) > rig.DeckHalf.X || MathF.Abs(patch.Y) > rig.DeckHalf.Y) && Support01 < unsafeSupport;
        // A car that hangs over but rests or moves back is not sliding off. The product is
        // distance times outward speed: 1.2 m out at 0.1 m/s gives 0.12, over the 0.05 limit.
        bool slidesOff = hangsOff && Vector2.Dot(patch, links[0].Proxy.Velocity.XZ) > LeastOutwardMotion;
        // The gate wants 0.1 s of falling or 0.25 s of sliding off without a break, so a single
        // bad step loses nothing.
        if (gate.Tick(center + rotation * lossBoxCenter, rotation, lossBoxHalf, rig.DeckHalf, slidesOff, dt, FallDebounce, unsafeSeconds))
            LatchLoss(0, hangsOff ? "THE CAR SLID OFF THE BED" : "THE CAR FELL OFF");
        warnHold = Support01 < warnSupport ? WarnSeconds : MathF.Max(warnHold - dt, 0f);
        HoldStrain(dt);
    }

    protected override bool OnBind()
    {
        (Sampler.LowSpeedGain, Sampler.HighSpeedGain) = (lowSpeedGain, highSpeedGain);
        (Sampler.GainLowSpeed, Sampler.GainHighSpeed) = (gainLowSpeed, gainHighSpeed);
        if (rig.Bodies.Length != 1 || carMount?.Parent != Node || customerCar?.Model == null || StrapCount != StrapsNeeded)
            return Refuse("Flatbed payload needs one proxy body, a car mount, a customer car and four straps.");
        if (!CheckStraps()) return false;
        links = [new CargoProxyLink { Proxy = rig.Bodies[0], Visible = carMount }];
        if (!links[0].Bind(rig.Node, Node)) return Refuse("Car proxy could not bind.");
        CutStrapsToLength();
        return SpawnCustomerCar();
    }

    protected override void OnResetForAttempt()
    {
        ResetLoad();
        ShowLoad(false);
    }

    protected override void OnLoaded()
    {
        // ResetLoad brings the mount back under the payload before the link draws it. The straps
        // come last, since their ends are read from the mount.
        ResetLoad();
        ShowLoad(true);
        links[0].Draw();
        SyncCar();
        DrawStraps();
    }

    protected override void OnHideAfterDelivery() => ShowLoad(false);

    protected override void OnDrawn() => DrawStraps();

    void ResetLoad()
    {
        Array.Fill(states, StrapState.Fresh);
        gate.Reset();
        (warnHold, Support01, shadow.Enabled) = (0f, 1f, false);
        if (carMount.Parent != Node) carMount.SetParent(Node);
    }

    void ShowLoad(bool shown)
    {
        carMount.Active = shown;
        foreach (Strap strap in straps) strap.Visual.Active = shown;
    }
}
