/*
 * Tick runs the stream: it binds to the car's tank, launches wisps from the waiting charge, moves
 * them, and asks for a new mesh while there is something to draw or erase. The tank's reward event
 * fills pendingCharge, and Launch moves portions of it into wisps. ChargeInFlight sums both, so a
 * portion leaves the sum when its wisp lands. Losing or changing the tank clears everything.
 */
using Vantor.Vehicle;

namespace Vantor.UI.Hud;

/// <summary>Carries earned nitro to its button as wisps of light. The button shows the charge only once they have landed.</summary>
public sealed partial class NitroChargeStream : Graphic
{
    const int MaximumWisps = 32;
    /// <summary>
    /// LongestFrame caps the time step, so that after a stall the wisps move on a little instead of
    /// landing all at once.
    /// </summary>
    const float LongestFrame = 0.05f, FaintestHalo = 0.001f;

    [Authored] UiRect intake, launchSource;
    [Authored] float tankFractionPerWisp = 0.02f, minimumInterval = 0.045f, settleSeconds = 0.25f;
    [Authored] int maximumLive = 14;
    [Authored] Vector2 flightSeconds = new(0.44f, 0.62f), scatterPixels = new(70f, 170f);
    [Authored] float sourceSpread = 0.85f, wispWidthPixels = 34f, haloPerArrival = 0.3f, haloFadeSeconds = 0.22f;
    [Authored] Color boost1Color = new(0.15f, 0.8f, 1f), boost2Color = new(0.65f, 0.2f, 1f);
    [Authored] Color boost3Color = new(1f, 0.25f, 0.05f), boost4Color = new(1f, 0.78f, 0.12f);

    /// <summary>
    /// The first liveCount entries are live, in no fixed order; the rest are leftovers.
    /// </summary>
    readonly Wisp[] wisps = new Wisp[MaximumWisps];
    int liveCount;
    NitroController observed;
    float pendingCharge, lastRewardAt, nextLaunchAt, haloPulse;
    Color haloTint = Color.White;
    /// <summary>
    /// Whether the last Tick left something visible. It earns one more rebuild after the last wisp
    /// and halo are gone, which wipes them off.
    /// </summary>
    bool drawn;

    record struct Wisp(Vector2 Start, Vector2 Control, float Duration, float Seed, float Width, float Charge, Color Tint)
    {
        public float Age;
    }

    public float ChargeInFlight
    {
        get
        {
            float charge = pendingCharge;
            foreach (Wisp wisp in wisps.AsSpan(0, liveCount)) charge += wisp.Charge;
            return charge;
        }
    }

    /// <summary>
    /// With a shot cost of 100 and the default fraction a wisp carries 2. It needs a bound tank, so
    /// check observed first.
    /// </summary>
    float PerWispCharge => MathF.Max(0.01f, MathF.Max(1f, observed.ShotCost) * tankFractionPerWisp);
    Color ChargeColor => observed.BoostColour switch { 2 => boost2Color, 3 => boost3Color, >= 4 => boost4Color, _ => boost1Color };

    public void Tick(CarController_V2 car, bool suppressed)
    {
        // A suppressed stream, or a car that is missing or not running, counts as having no tank,
        // which unbinds and clears the stream.
        NitroController? tank = !suppressed && car is { IsRunning: true } ? car.Nitro : null;
        if (tank != observed)
        {
            // Must come before the assignment, as it takes the handlers off the old tank and drops
            // its charge.
            Unbind();
            observed = tank!;
            observed?.RewardAccepted += OnRewardAccepted;
            observed?.RewardsReset += ResetStream;
        }
        Launch();
        Advance(MathF.Min(Time.UnscaledFrame, LongestFrame));
        bool alive = liveCount > 0 || haloPulse > FaintestHalo;
        if (alive || drawn) MarkMeshDirty();
        drawn = alive;
    }

    public void Unbind()
    {
        observed?.RewardAccepted -= OnRewardAccepted;
        observed?.RewardsReset -= ResetStream;
        observed = null!;
        ResetStream();
    }

    protected override void OnDisable() => Unbind();

    void OnRewardAccepted(NitroRewardSource source, float amount)
    {
        if (amount > 0f) (pendingCharge, lastRewardAt) = (pendingCharge + amount, Time.UnscaledNow);
    }

    void ResetStream()
    {
        // Has to precede clearing drawn, or the old picture would stay.
        if (drawn) MarkMeshDirty();
        liveCount = 0;
        pendingCharge = 0f;
        nextLaunchAt = 0f;
        haloPulse = 0f;
        drawn = false;
    }

    /// <summary>
    /// Sends at most one wisp a call. With 2 as the usual charge, a reward of 30 sends 20 first and
    /// then five wisps of 2, while 3 goes out whole.
    /// </summary>
    void Launch()
    {
        if (observed == null || pendingCharge <= 0f) return;
        float usual = PerWispCharge, now = Time.UnscaledNow;
        // Less than one wisp's worth waits for more, until no reward has come for settleSeconds.
        bool gathering = pendingCharge < usual && now - lastRewardAt < settleSeconds;
        // The smaller of the two limits keeps the new index inside the array, whatever maximumLive
        // is set to.
        if (gathering || liveCount >= Math.Min(maximumLive, MaximumWisps) || now < nextLaunchAt) return;

        // A large reward sends one big wisp ahead, so that at most five ordinary ones follow.
        float charge = pendingCharge < 2f * usual ? pendingCharge : MathF.Max(usual, pendingCharge - 5f * usual);
        (pendingCharge, nextLaunchAt) = (MathF.Max(0f, pendingCharge - charge), now + minimumInterval);
        var scatter = new Vector2(Chance.Value - 0.5f, Chance.Value - 0.5f);
        Vector2 start = Centre(launchSource) + scatter * launchSource!.Size * sourceSpread, way = Centre(intake) - start;
        // Too short a way has no usable direction. The charge has already left pendingCharge, so
        // it counts as landed without a wisp.
        if (way.Length() < 1f) return;

        // It swings away from the button first.
        Vector2 control = start + way.Normalized().Rotated(Chance.Range(125f, 235f)) * Chance.Range(scatterPixels.X, scatterPixels.Y);
        // The floor keeps the mesh from dividing by zero, as it divides by the duration.
        float duration = MathF.Max(0.05f, Chance.Range(flightSeconds.X, flightSeconds.Y));
        float width = wispWidthPixels * Chance.Range(0.75f, 1.3f);
        wisps[liveCount++] = new Wisp(start, control, duration, Chance.Value, width, charge, ChargeColor);
    }

    void Advance(float dt)
    {
        haloPulse = MathF.Max(0f, haloPulse - dt / haloFadeSeconds);
        // Walks backwards because a landed wisp is replaced by the last live one, which has
        // already been moved in this pass. Going forwards would skip that one.
        for (int i = liveCount - 1; i >= 0; i--)
        {
            wisps[i].Age += dt;
            if (wisps[i].Age < wisps[i].Duration) continue;
            (haloPulse, haloTint) = (MathF.Min(1f, haloPulse + haloPerArrival), wisps[i].Tint);
            wisps[i] = wisps[--liveCount];
        }
    }

    /// <summary>
    /// Gives the centre in this graphic's own coordinates, which the mesh uses too; without a rect
    /// it is zero.
    /// </summary>
    Vector2 Centre(UiRect? other) => other?.BoundsIn(Rect).Center ?? Vector2.Zero;
}
