/*
 * Manages the life of a truck's cargo, from building its hidden rig to loading, losing and
 * clearing it. Bind must succeed first; after that LoadOnce puts the cargo aboard, SetRunning
 * starts it, and ResetForAttempt clears the load and any loss so that LoadOnce can work again.
 * Ready, Loaded and Lost gate these steps, and SyncTruckLoad turns the last two into the truck's
 * power and top speed. The links array stays empty unless a subclass fills it.
 */
using Vantor.Vehicle;

namespace Vantor.Story;

/// <summary>
/// What a truck carries. The cargo is simulated on a hidden deck that stands still, and only drawn on the truck, so it never
/// pushes back. This node is the bed.
/// </summary>
public abstract partial class WorkshopPayload : Component, ICargoHealthBars
{
    [Authored] Template proxyPrefab;
    [Authored] Vector3 stagingPosition = new(0f, -2000f, 0f);
    [Authored] float transportScale = 0.3f, shockScale = 0.3f, verticalScale = 0.3f;
    [Authored] float gripGain = 1.05f, controlledDriftGain = 0.85f;
    [Authored] float maximumRawAcceleration = 100f;

    protected CargoProxyRig rig;
    protected CargoProxyLink[] links = [];
    protected CarController_V2? truck;

    Node proxyRoot;

    public CargoLoadSampler Sampler { get; } = new();
    public bool Ready { get; private set; }
    public bool Loaded { get; private set; }
    public bool Running { get; private set; }
    public bool Lost { get; private set; }
    public int LostIndex { get; private set; } = -1;
    public string LossReason { get; private set; } = "";

    public abstract WorkshopJobKind Kind { get; }

    /// <summary>A short warning for the driver.</summary>
    public abstract string? RiskCue { get; }
    public abstract int BarCount { get; }
    public abstract float BarScale { get; }

    protected virtual float LoadedPowerScale => 1f;
    protected virtual float LoadedTopSpeedScale => 1f;

    public abstract CargoBarState BarState(int index);

    public abstract Vector3 BarAnchorWorld(int index);

    public abstract Vector2 BarOffset(int index);

    public abstract string GoneLabel(int index);

    public bool Bind()
    {
        if (Ready) return true;
        // An unassigned prefab and one without a rig component both come out as null here.
        if (proxyPrefab?.Root.Get<CargoProxyRig>() == null) return Refuse("Payload has no proxy rig prefab.");
        if (!CargoMath.IsScaleOne(Node)) return Refuse("The visible cargo frame must be scale one.");
        proxyRoot = proxyPrefab.Instantiate(stagingPosition, Quaternion.Identity);
        proxyRoot.Name = proxyPrefab.Root.Name + "_Proxy";
        rig = proxyRoot.Get<CargoProxyRig>()!;
        if (!rig.Validate(out string why)) return Refuse("Proxy rig invalid: " + why);

        (Sampler.TransportScale, Sampler.ShockScale, Sampler.VerticalScale) = (transportScale, shockScale, verticalScale);
        (Sampler.GripGain, Sampler.ControlledDriftGain) = (gripGain, controlledDriftGain);
        Sampler.MaximumRawAcceleration = maximumRawAcceleration;
        // When the subclass refuses, Ready stays false, and ResetForAttempt and LoadOnce then
        // refuse as well.
        if (!OnBind()) return false;
        // Stays null when no truck is found above the bed; the calls that set its payload are then
        // skipped.
        truck = Node.FindInParents<CarController_V2>();
        return Ready = true;
    }

    public bool ResetForAttempt()
    {
        if (!Ready) return false;
        SetRunning(false);
        Sampler.Invalidate();
        Loaded = false;
        Lost = false;
        LostIndex = -1;
        LossReason = "";
        OnResetForAttempt();
        // Comes after the flags are cleared, because it reads them: called earlier, it would leave
        // the truck with its loaded scales.
        SyncTruckLoad();
        return true;
    }

    public bool LoadOnce()
    {
        if (!Ready || Loaded) return false;
        SetRunning(false);
        // All stops at the first link that is not bound; Loaded then stays false, though the links
        // before it are already back in place.
        if (!links.All(link => link.ResetAtLoad())) return false;
        Loaded = true;
        Sampler.Invalidate();
        OnLoaded();
        SyncTruckLoad();
        return true;
    }

    public void HideAfterDelivery()
    {
        // Loaded is left set, so this call by itself does not give the truck its unloaded scales
        // back.
        SetRunning(false);
        OnHideAfterDelivery();
    }

    protected static bool Refuse(string why)
    {
        Log.Error("[PartsRun] " + why);
        return false;
    }

    protected abstract bool OnBind();

    protected abstract void OnResetForAttempt();

    protected abstract void OnLoaded();

    protected abstract void OnHideAfterDelivery();

    /// <summary>The first loss of an attempt stands.</summary>
    protected void LatchLoss(int index, string reason)
    {
        if (Lost) return;
        (Lost, LostIndex, LossReason) = (true, index, reason);
        // Loaded stays true after a loss, but Lost now outweighs it and the truck goes back to
        // scales of 1.
        SyncTruckLoad();
    }

    protected override void OnDestroy()
    {
        // The truck may outlive its cargo, so its scales are put back before the rig that Bind
        // created is destroyed.
        truck.OrNull()?.SetPayload(1f, 1f);
        proxyRoot.OrNull()?.Destroy();
        rig = null!;
    }

    void SyncTruckLoad()
    {
        if (Loaded && !Lost) truck.OrNull()?.SetPayload(LoadedPowerScale, LoadedTopSpeedScale);
        else truck.OrNull()?.SetPayload(1f, 1f);
    }
}
