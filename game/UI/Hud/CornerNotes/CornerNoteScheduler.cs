/*
 * Turns a stream of car snapshots into the model for the corner cards. Attach must come first;
 * each Tick then checks identity, unrolls the wrapped road distance into ProgressU, smooths the
 * speed, watches for driving backwards, drops passes left behind, refills the window and
 * publishes. Passes are numbered by serial, lap times corner count plus index, and focusSerial
 * marks the first one still of interest. A reset or an unusable snapshot clears synced, and the
 * next usable one starts the window afresh.
 */
using Vantor.Track;
using static Vantor.UI.Hud.CornerNoteSettings;

namespace Vantor.UI.Hud;

/// <summary>Follows the car along the road and keeps the next few corners at hand.</summary>
public sealed partial class CornerNoteScheduler
{
    const long NoSerial = -1;

    /// <summary>
    /// Held in serial order, so the oldest pass is at the front.
    /// </summary>
    readonly List<CornerNoteOccurrence> window = new(MaxExpandedOccurrences);

    CornerNoteCatalog catalog;
    RaceTrack road;
    (int Route, int Geometry, int Vehicle, uint Teleport) identity;
    bool synced;
    float lastWrappedM, backwardMeters, backwardSeconds;

    /// <summary>The pass that owns the large card.</summary>
    long focusSerial;

    public CornerNoteViewModel Model { get; private set; }

    /// <summary>Counts the resets; after one, every card is new.</summary>
    public int Epoch { get; private set; }
    public double ProgressU { get; private set; }
    public float RouteSpeedMps { get; private set; }
    public float RouteAccelerationMps2 { get; private set; }

    public void Attach(CornerNoteCatalog catalog, RaceTrack road)
    {
        (this.catalog, this.road) = (catalog, road);
        Reset();
    }

    public void Reset()
    {
        // The window is left as it is; Synchronise empties it on the next usable tick.
        synced = false;
        RouteSpeedMps = 0f;
        RouteAccelerationMps2 = 0f;
        LastShowDistanceM = 0f;
        Model = CornerNoteViewModel.Hidden;
        Epoch++;
    }

    /// <summary>
    /// Replaces the model alone. Window and progress stay, so a later tick can publish again.
    /// </summary>
    public void Suppress(CornerNoteSuppression reason) => Model = CornerNoteViewModel.Hidden with { Suppression = reason };

    public void Tick(in CornerNoteSnapshot snapshot, float deltaTime)
    {
        if (catalog is not { Valid: true } || road == null)
        {
            Suppress(CornerNoteSuppression.NoCorners);
            return;
        }
        var current = (snapshot.RouteKey, snapshot.GeometryRevision, snapshot.VehicleKey, snapshot.TeleportRevision);
        if (current != identity) Reset();
        identity = current;
        if (!snapshot.ProgressValid || !snapshot.GuidanceAllowed)
        {
            // The car may move unseen until the next usable snapshot, so progress must not be
            // continued from the old distance. Epoch is not raised here, unlike in Reset.
            synced = false;
            Suppress(snapshot.ProgressValid ? snapshot.Suppression : CornerNoteSuppression.NoRoadSample);
            return;
        }

        if (!synced) Synchronise(snapshot.WrappedProgressM);
        float delta = road.SignedDistanceDelta(lastWrappedM, snapshot.WrappedProgressM);
        // A single NaN added to ProgressU would stay in it.
        if (!float.IsFinite(delta)) delta = 0f;
        (lastWrappedM, ProgressU) = (snapshot.WrappedProgressM, ProgressU + delta);
        UpdateSpeed(MathF.Max(0f, snapshot.RouteSpeedMps), deltaTime);
        if (UpdateWrongWay(delta, deltaTime))
        {
            Suppress(CornerNoteSuppression.WrongWay);
            return;
        }
        // Retiring before refilling frees the places that the refill uses in the same tick.
        RetireCrossed();
        RefillWindow(ProgressU + snapshot.MetresLeft);
        Publish(deltaTime);
    }

    // The refill then passes over the corners that lie behind.
    void Synchronise(float wrappedM)
    {
        window.Clear();
        synced = true;
        lastWrappedM = wrappedM;
        ProgressU = wrappedM;
        backwardMeters = 0f;
        backwardSeconds = 0f;
        focusSerial = 0;
        secondaryLatchSerial = NoSerial;
        lastPrimarySerial = NoSerial;
        primaryDwellSeconds = 0f;
    }

    void UpdateSpeed(float speed, float deltaTime)
    {
        if (deltaTime <= 0f) return;
        float before = RouteSpeedMps;
        // Speed rises faster than it falls, so the show distance grows promptly and shrinks
        // slowly.
        RouteSpeedMps = Smooth.Towards(before, speed, 1f / (speed > before ? SpeedRiseTimeSeconds : SpeedFallTimeSeconds), deltaTime);
        // Braking counts as 0, so it never shortens the predicted distance.
        RouteAccelerationMps2 = Maths.Clamp((RouteSpeedMps - before) / deltaTime, 0f, PositiveAccelerationCapMps2);
    }

    bool UpdateWrongWay(float delta, float deltaTime)
    {
        // Steps between -0.001 and 0.05 m leave both counters alone, so standing still does not
        // end a wrong way. Both limits must be met: backing at 2 m/s takes 2.5 s to reach 5 m.
        if (delta < -0.001f) (backwardMeters, backwardSeconds) = (backwardMeters - delta, backwardSeconds + deltaTime);
        else if (delta > 0.05f) (backwardMeters, backwardSeconds) = (0f, 0f);
        return backwardMeters >= WrongWayBackwardMeters && backwardSeconds >= WrongWayBackwardSeconds;
    }

    void RetireCrossed()
    {
        while (window.Count > 0 && ProgressU > window[0].ExitU + ExitToleranceM)
        {
            // A handoff may already have moved the focus further, and Max keeps it from going
            // back.
            focusSerial = Math.Max(focusSerial, window[0].Serial + 1);
            if (window[0].Serial >= secondaryLatchSerial) secondaryLatchSerial = NoSerial;
            window.RemoveAt(0);
        }
    }

    void RefillWindow(double finishU)
    {
        // With 5 corners, serial 7 is lap 1, index 2, and its distances start one route length on.
        for (long serial = window.Count > 0 ? window[^1].Serial + 1 : focusSerial; window.Count < MaxExpandedOccurrences; serial++)
        {
            (long lap, long index) = Math.DivRem(serial, catalog.Definitions.Count);
            if (lap > 0 && !catalog.ClosedLoop) return;
            CornerNoteDefinition corner = catalog.Definitions[(int)index];
            double lapStart = lap * (double)catalog.RouteLengthM;
            // Stopping at the first entry beyond the finish counts on the definitions being in
            // road order.
            if (lapStart + corner.EntryM >= finishU) return;
            // After a start in mid-lap, corners already behind are passed over and the focus moves
            // beyond them.
            if (ProgressU > lapStart + corner.ExitM + ExitToleranceM) focusSerial = Math.Max(focusSerial, serial + 1);
            else window.Add(new(serial, (int)index, (int)lap, lapStart + corner.EntryM, lapStart + corner.ApexM, lapStart + corner.ExitM));
        }
    }
}
