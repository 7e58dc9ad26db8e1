/*
 * Listens for incidents while a run is recorded and adds them to its events. WatchForIncidents
 * subscribes when a run begins and Release undoes it, so the two must stay paired. The lead is
 * checked with each regular sample and the drift angle at each physics step. All kinds end in
 * Record, which ties the incident to a fresh sample.
 */
using Vantor.Story;

namespace Vantor.Race;

// The incidents of a run: hits, spins, and changes of the lead.
public sealed partial class RunAnalysisRecorder
{
    const float OverRotationEnterDeg = 60f, OverRotationExitDeg = 45f, OverRotationFullDeg = 86f, OverRotationMinDuration = 0.2f;
    const float WallEventSeverity = 0.12f, DamageEventShare = 0.02f;

    CarDamageTracker? damage;
    bool? rivalLed;
    bool overRotating, overRotationLogged;
    float overRotationTime;

    void WatchForIncidents()
    {
        (rivalLed, overRotating) = (null, false);
        // Under a damage limit the tracker replaces the wall hits, so that one crash is not logged
        // as both.
        damage = StoryRaceContext.Active is { DamageLimit: > 0f } ? CarDamageTracker.Active : null;
        if (damage != null) damage.Damaged += OnDamaged;
        else car.WallHit += OnWallHit;
    }

    /// <summary>
    /// Also runs before a run begins, hence the null checks. A null run stops the sampling.
    /// </summary>
    void Release()
    {
        car?.WallHit -= OnWallHit;
        damage?.Damaged -= OnDamaged;
        (run, car, damage) = (null!, null!, null);
    }

    void OnWallHit(float side, float severity)
    {
        if (severity >= WallEventSeverity) Record(RunEventKind.WallContact, severity);
    }

    void OnDamaged(CarDamageEvent hit)
    {
        if (hit.Share01 >= DamageEventShare) Record(RunEventKind.Damage, hit.Share01);
    }

    void OnRivalCaught() => Record(RunEventKind.RivalCaught, 1f);

    void UpdateLead()
    {
        if (RaceSession.Instance is not { } session || !session.TryGetRivalGap(out _, out _, out _, out bool rivalLeads, out _, out _))
            return;
        // The first reading only sets rivalLed: null equals neither true nor false, so nothing is
        // recorded.
        if (rivalLed == !rivalLeads) Record(rivalLeads ? RunEventKind.Overtaken : RunEventKind.Overtake, 1f);
        rivalLed = rivalLeads;
    }

    void UpdateOverRotation(float dt)
    {
        float angle = MathF.Abs(car.DriftAngle);
        if (!overRotating)
        {
            (overRotating, overRotationTime, overRotationLogged) = (angle >= OverRotationEnterDeg, 0f, false);
            return;
        }
        // Between 45 and 60 degrees a spin goes on but none begins, so a wavering angle stays one
        // spin.
        overRotating = angle >= OverRotationExitDeg;
        overRotationTime += dt;
        if (!overRotating || overRotationLogged || overRotationTime < OverRotationMinDuration) return;
        overRotationLogged = true;
        // At 73 degrees, halfway from 60 to 86, the severity is 0.7.
        Record(RunEventKind.OverRotation, Maths.Remap(angle, OverRotationEnterDeg, OverRotationFullDeg, 0.4f, 1f));
    }

    void Record(RunEventKind kind, float severity)
    {
        if (run == null) return;
        // Sampling comes first, because it also brings distance up to date for the event and for
        // CornerHere.
        TakeSample();
        run.Events.Add(new RunEvent(kind, elapsed, distance, severity, CornerHere(), run.Samples.Count - 1));
    }

    int CornerHere()
    {
        for (int i = 0; i < corners.Length; i++)
        {
            if (corners[i].entryDistance <= distance && distance <= corners[i].exitDistance) return i;
        }
        return -1;
    }
}
