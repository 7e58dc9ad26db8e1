/*
 * Runs the hidden cargo bodies during a drive and copies their poses to the truck. SetRunning
 * frees or freezes the bodies, ApplyLoad pushes each with a load given in the bed's axes, and
 * OnLateFrame draws the pieces. Nothing moves or is drawn before Bind and LoadOnce have succeeded,
 * and subclasses join in through the hooks.
 */
namespace Vantor.Story;

// The hidden bodies under their load, and their likenesses on the truck.
public abstract partial class WorkshopPayload
{
    const float SettledSpin = 0.5f, StrongestKick = 6f;

    /// <summary>The last step's load, in the world's axes.</summary>
    protected Vector3 AppliedAcceleration { get; private set; }

    protected override int Order => HookOrder.Presentation + 1;

    public static CargoLoadFrame GravityOnly(Quaternion bedRotation)
    {
        // The inverse rotation brings gravity into the bed's axes, so a tilted bed gets part of it
        // along or across the deck.
        Vector3 gravity = bedRotation.Inverted() * Physics.Gravity;
        return new(gravity, Vector3.Zero, Vector3.Zero, gravity);
    }

    public abstract void CheckCompletedStep(float dt);

    /// <param name="side">+1 for a wall on the truck's right.</param>
    public virtual void TruckWallHit(float side, float severity)
    {
    }

    public void SetRunning(bool value)
    {
        // A request to run turns into a stop while the payload is not bound or not loaded.
        value &= Ready && Loaded;
        if (value == Running) return;
        Running = value;
        foreach (CargoProxyLink link in links) link.SetRunning(value);
        Sampler.Invalidate();
        OnRunningChanged(value);
    }

    public void ApplyLoad(in CargoLoadFrame frame, float dt)
    {
        if (!Running) return;
        foreach (CargoProxyLink link in links) CargoLoadSampler.Apply(link.Proxy, rig.Node, frame);
        // A load that is not finite is recorded as zero.
        AppliedAcceleration = frame.EffectiveAcceleration.IsFinite() ? rig.Node.DirectionToWorld(frame.EffectiveAcceleration) : default;
        OnLoadApplied(dt);
    }

    public bool IsSettled(float speed)
    {
        // Running is in the loop's condition, so a stopped payload counts as settled without a
        // look at its bodies.
        for (int i = 0; Running && i < links.Length; i++)
        {
            Body body = links[i].Proxy;
            if (!IsGone(i) && (body.Velocity.Length() > speed || body.AngularVelocity.Length() > SettledSpin)) return false;
        }
        return true;
    }

    public bool DebugKick(Vector3 bedVelocityChange)
    {
        if (!Running || !bedVelocityChange.IsFinite()) return false;
        // The length is cut before the turn to world axes: a kick of 9 becomes 6 in the same
        // direction.
        Vector3 change = rig.Node.DirectionToWorld(bedVelocityChange.ClampLength(StrongestKick));
        for (int i = 0; i < links.Length; i++)
        {
            if (!IsGone(i)) links[i].Proxy.Velocity += change;
        }
        return true;
    }

    protected bool BodyPose(int index, out Vector3 center, out Quaternion rotation) =>
        links[index].TryPhysicsPose(out center, out rotation);

    /// <summary>
    /// LostIndex is -1 until a loss, which matches no piece.
    /// </summary>
    protected virtual bool IsGone(int index) => index == LostIndex;

    protected virtual void OnRunningChanged(bool runningNow)
    {
    }

    protected virtual void OnLoadApplied(float dt)
    {
    }

    protected abstract void OnDrawn();

    protected override void OnLateFrame()
    {
        if (!Ready || !Loaded) return;
        foreach (CargoProxyLink link in links) link.Draw();
        OnDrawn();
    }
}
