/*
 * Judges the boxes step by step and counts those that are out. CheckCompletedStep compares a box's
 * velocity with the last step's to find knocks, then asks its gate whether it has fallen;
 * TruckWallHit adds damage from outside. Health that runs out leads through Break to MarkOut, as a
 * fall does directly, and the last box out latches the loss. The cues are held by timers that
 * CheckCompletedStep runs down, so RiskCue outlasts the step that raised it.
 */
namespace Vantor.Story;

// Knocks, falls, and the warning before them.
public sealed partial class CargoRig
{
    const float RiskSeconds = 0.8f, SupportDebounce = 0.25f;
    const float LeaningDegrees = 25f, ToppledDegrees = 65f, LiftedMetres = 0.08f;

    [Authored] float fallDebounceSeconds = 0.1f;
    [Authored] float hitThreshold = 0.6f;    // m/s
    [Authored] float settleGraceSeconds = 0.6f;
    [Authored] float damagePerMetrePerSecond = 0.014f;
    [Authored] float slamDamageNearest = 0.018f, slamDamageOthers = 0.006f;
    [Authored] float eventCueSeconds = 1.6f;

    bool velocityValid;
    float grace, riskHold, eventHold;
    string? eventCue;
    /// <summary>
    /// Boxes fallen or broken; one that is both counts once.
    /// </summary>
    int gone;

    public float HardestHit { get; private set; }
    public override string? RiskCue => Lost ? null : eventHold > 0f ? eventCue : riskHold > 0f ? CueShifting : null;

    public override void CheckCompletedStep(float dt)
    {
        if (!Loaded || !Running)
        {
            // Speeds kept from before a pause would look like a knock, so the next running step
            // just records new ones.
            velocityValid = false;
            return;
        }
        bool risk = false;
        for (int i = 0; i < boxes.Length; i++)
        {
            // A broken box is still judged, as it can yet fall.
            if (boxes[i].Fell) continue;
            JudgeImpact(i, dt);
            if (!BodyPose(i, out Vector3 center, out Quaternion rotation)) continue;
            center -= rig.DeckCenter;
            if (!JudgeFall(i, center, rotation, dt)) risk |= IsShifting(boxes[i].HalfSize, center, rotation);
        }
        velocityValid = true;
        grace = MathF.Max(grace - dt, 0f);
        riskHold = risk ? RiskSeconds : MathF.Max(riskHold - dt, 0f);
        eventHold = MathF.Max(eventHold - dt, 0f);
    }

    public override void TruckWallHit(float side, float severity)
    {
        if (!Loaded || !Running || Lost || severity <= 0f || grace > 0f) return;
        int nearest = NearestTo(side);
        for (int i = 0; i < boxes.Length; i++)
        {
            // A severity of 1 takes 0.018 from the box furthest out on that side and 0.006 from
            // the others.
            if (!boxes[i].Out) Damage(i, (i == nearest ? slamDamageNearest : slamDamageOthers) * severity);
        }
    }

    protected override void OnRunningChanged(bool runningNow) => (velocityValid, grace) = (false, settleGraceSeconds);

    void ResetBoxes()
    {
        foreach (Box box in boxes)
        {
            box.Gate.Reset();
            box.Health = 1f;
            box.Fell = false;
            box.Broken = false;
            box.LastVelocity = Vector3.Zero;
            box.Renderer?.Material = box.IntactMaterial;
        }
        gone = 0;
        velocityValid = false;
        grace = settleGraceSeconds;
        HardestHit = 0f;
        (riskHold, eventHold, eventCue) = (0f, 0f, null);
    }

    // Whatever the load alone cannot explain of a change of velocity was a contact.
    void JudgeImpact(int index, float dt)
    {
        Box box = boxes[index];
        Vector3 velocity = links[index].Proxy.Velocity;
        float hit = (velocity - box.LastVelocity - AppliedAcceleration * dt).Length();
        // Stored before the early return, so that the last speed is fresh when the grace runs out.
        box.LastVelocity = velocity;
        if (!velocityValid || grace > 0f || box.Broken) return;
        HardestHit = MathF.Max(HardestHit, hit);
        // Only the excess hurts: 2.6 m/s against a threshold of 0.6 costs 2 * 0.014 = 0.028 of a
        // full health of 1.
        if (hit > hitThreshold) Damage(index, (hit - hitThreshold) * damagePerMetrePerSecond);
    }

    bool JudgeFall(int index, Vector3 center, Quaternion rotation, float dt)
    {
        Box box = boxes[index];
        box.Fell = box.Gate.Tick(
            center, rotation, box.HalfSize, rig.DeckHalf, unsafeSupport: false, dt, fallDebounceSeconds, SupportDebounce);
        if (box.Fell && !box.Broken) MarkOut(index, CueLost);
        return box.Fell;
    }

    bool IsShifting(Vector3 halfSize, Vector3 center, Quaternion rotation)
    {
        // Negative while the centre is over the deck. For a box of half width 0.4 m on a deck
        // reaching 1 m to the side, the warning starts once the centre is past 0.8 m.
        float overhang = MathF.Max(MathF.Abs(center.X) - rig.DeckHalf.X, MathF.Abs(center.Z) - rig.DeckHalf.Y);
        return rotation.Up.Angle(Vector3.Up) is > LeaningDegrees and < ToppledDegrees
            || center.Y > halfSize.Y + LiftedMetres
            || overhang > -0.5f * halfSize.X;
    }

    int NearestTo(float side)
    {
        (int nearest, float furthestOut) = (-1, float.NegativeInfinity);
        for (int i = 0; i < boxes.Length; i++)
        {
            if (boxes[i].Out || !BodyPose(i, out Vector3 center, out _)) continue;
            // Multiplying by side makes the largest value the box furthest out on the struck side,
            // whichever sign that side has.
            float outward = (center.X - rig.DeckCenter.X) * side;
            if (outward > furthestOut) (nearest, furthestOut) = (i, outward);
        }
        return nearest;
    }

    void Damage(int index, float share)
    {
        boxes[index].Health -= share;
        if (boxes[index].Health <= 0f) Break(index);
    }

    void Break(int index)
    {
        Box box = boxes[index];
        (box.Health, box.Broken) = (0f, true);
        if (brokenMaterial != null) box.Renderer?.Material = brokenMaterial;
        MarkOut(index, CueBroken);
    }

    /// <summary>
    /// Must run once per box, or gone would reach its limit with boxes still aboard; the callers
    /// rule out a box that is already out.
    /// </summary>
    void MarkOut(int index, string cue)
    {
        (eventCue, eventHold) = (cue, eventCueSeconds);
        if (++gone >= links.Length) LatchLoss(index, "ALL BOXES LOST");
    }
}
