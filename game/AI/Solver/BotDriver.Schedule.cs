/*
 * Keeps the driver's place in a maneuver and lays out the slide for its corner as a DriftSchedule,
 * whose phase boundaries are metres ahead of an anchor. UpdateManeuverIdentity picks the corner
 * once ScheduleStale finds that the old layout no longer applies, and BuildDriftSchedule
 * overwrites driftSchedule for that corner. The build reads maneuverId, maneuverCorner and
 * joinedDriftSchedule, so the identity has to be settled before it. SlideManeuver carries the same
 * layout formulas, and a number changed here does not change there.
 */
using Vantor.Data;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

// A maneuver is one corner, or a chain of linked ones. The slide through it is laid out once, corner by corner.
public sealed partial class BotDriver
{
    /// <summary>A car this far behind its schedule's anchor was put back by hand.</summary>
    const float RewindMetres = 60f;

    DriftSchedule driftSchedule;
    int maneuverId, maneuverCorner = -1, styledManeuver = -1;
    bool joinedDriftSchedule;
    float maneuverStyleVariation, driftAngleCapability = 45f;

    float BodyHalfDiagonal => float.Hypot(car.BodyHalfWidth, car.BodyHalfLength);

    /// <summary>Metres from one road distance to another; on a loop, the shorter way round.</summary>
    float Ahead(float from, float to)
    {
        // On a loop of 1000 m, from 950 to 30 is -920 m, which rounds to -1 lap; taking that off
        // gives 80 m. A negative result means that the place lies behind.
        float metres = to - from;
        return geometry is { Loop: true } ? metres - geometry.Length * MathF.Round(metres / geometry.Length) : metres;
    }

    bool ScheduleStale(float distance)
    {
        float ahead = Ahead(driftSchedule.Anchor, distance);
        return !driftSchedule.Valid || driftSchedule.Chain != maneuverId || ahead < -RewindMetres || ahead > driftSchedule.End;
    }

    void UpdateManeuverIdentity(float distance)
    {
        if (!ScheduleStale(distance)) return;
        // Joining is judged by the old schedule, so this must come before the build replaces it. A
        // car put back by hand starts afresh, even between linked corners.
        joinedDriftSchedule = driftSchedule.HasNext && Ahead(driftSchedule.Anchor, distance) >= -RewindMetres;
        int corner = joinedDriftSchedule ? strategy[maneuverCorner].Next : trackData.CornerIndexAt(distance, 0f);
        if (corner < 0) corner = trackData.NextCornerAfter(distance);
        if (corner < 0 && geometry.Loop && Corners.Count > 0) corner = 0;
        if (corner == maneuverCorner) return;
        (maneuverCorner, urgentGuardRequested) = (corner, true);
        // A joined corner keeps the id, so the whole chain shares one draw of style.
        if (!joinedDriftSchedule) maneuverId++;
    }

    void BuildDriftSchedule(float distance, float speed)
    {
        int index = maneuverCorner;
        ref DriftSchedule schedule = ref driftSchedule;
        schedule = new DriftSchedule { Valid = true, Chain = maneuverId, Corner = index, Anchor = distance, ExitTo = NoLimit };
        if (index < 0) return;
        var corner = Corners[index];
        float entry = Ahead(distance, corner.entryDistance), apex = Ahead(distance, corner.apexDistance);
        float exit = Ahead(distance, corner.exitDistance);
        // For a corner without a slide this is all that is filled in: Requested stays false, the
        // sampled intent is Straight, and the schedule goes stale 1 m past the exit.
        schedule.ExitTo = exit + 1f;
        if (!strategy[index].Slides) return;

        driftAngleCapability = car.MaximumDriftAngle;
        if (styledManeuver != maneuverId) DrawStyleVariation();
        (schedule.Requested, schedule.Direction) = (true, Sign(corner.direction));
        (schedule.PreferredSlip, schedule.Commitment) = (PreferredSlipFor(index), PreferredCommitFor(index));

        // At 30 m/s and 0.6 s this is 18 m, so preparing begins 34.2 m before the corner's entry
        // and the slide itself 18 m before it.
        float establish = Clamp(Predictive.establishSeconds * speed, 10f, 45f);
        (schedule.PrepareFrom, schedule.EntryFrom) = (entry - 1.9f * establish, entry - establish);
        schedule.EstablishBy = Lerp(entry, apex, 0.2f);
        if (joinedDriftSchedule) JoinAsEstablished();
        else TryPlanFeint(speed);

        (schedule.SustainTo, schedule.ExitTo) = (Lerp(apex, exit, Predictive.exitStart01), exit + Clamp(0.5f * speed, 8f, 24f));
        if (strategy[index].Next is >= 0 and int next && strategy[next].Slides) LinkTo(next, apex, exit, speed);
    }

    void JoinAsEstablished()
    {
        // Moves the start of the slide behind the anchor, so that sampling at 0 m is already past
        // Prepare and Entry and the slip need not build up again between linked corners.
        driftSchedule.EstablishBy = MathF.Min(driftSchedule.EstablishBy, 0f);
        driftSchedule.EntryFrom = MathF.Min(driftSchedule.EntryFrom, -1f);
        driftSchedule.PrepareFrom = MathF.Min(driftSchedule.PrepareFrom, driftSchedule.EntryFrom);
    }

    void LinkTo(int next, float apex, float exit, float speed)
    {
        ref DriftSchedule schedule = ref driftSchedule;
        float nextEntry = Ahead(schedule.Anchor, Corners[next].entryDistance);
        float nextApex = Ahead(schedule.Anchor, Corners[next].apexDistance);
        (schedule.HasNext, schedule.ExitTo, schedule.NextDirection) = (true, 0f, Sign(Corners[next].direction));
        (schedule.NextSlip, schedule.NextCommitment) = (PreferredSlipFor(next), PreferredCommitFor(next));
        schedule.Opposite = schedule.NextDirection != schedule.Direction;
        if (!schedule.Opposite)
        {
            (schedule.SustainTo, schedule.CarryTo) = (exit, Lerp(nextEntry, nextApex, 0.35f));
            return;
        }
        float swing = MathF.Max(Predictive.transitionSeconds * speed, 6f);
        // With the exit at 40 m, the next entry at 60 m and a speed of 30 m/s, the swing takes
        // 16.5 m and ends at 55.8 m. The first slide is then held to 39.3 m, or to its apex if
        // that comes later.
        float swung = MathF.Min(nextApex, (exit + nextEntry) / 2f + 0.35f * swing);
        schedule.SustainTo = MathF.Max(apex, swung - swing);
        schedule.TransitionTo = MathF.Max(schedule.SustainTo + 2f, swung);
    }

    void TryPlanFeint(float speed)
    {
        ref DriftSchedule schedule = ref driftSchedule;
        if (schedule.EntryFrom <= 0.35f * speed || BotNoise.Hash01(seed + 1907, maneuverId) >= Predictive.entryFeintChance) return;
        float room = MathF.Min(geometry.HalfLeft[roadCursor], geometry.HalfRight[roadCursor])
            - BodyHalfDiagonal - Predictive.clearanceMargin - Predictive.modelErrorBudget;
        bool free = MathF.Min(car.LeftVisualAngleLimit, car.RightVisualAngleLimit) > 4f && MathF.Abs(car.UpcomingCurvature) < 0.008f;
        if (!free || room <= 2f * Predictive.entryFeintMetres) return;
        schedule.FeintFrom = MathF.Max(schedule.PrepareFrom, schedule.EntryFrom - MathF.Max(0.7f * speed, 10f));
        schedule.FeintTo = schedule.EntryFrom;
        // Room of 0.8 m gives a feint of 0.2 m; from 1.2 m of room on, the profile's 0.3 m is the
        // limit.
        schedule.FeintAmplitude = MathF.Min(Predictive.entryFeintMetres, 0.25f * room);
    }

    void DrawStyleVariation()
    {
        maneuverStyleVariation = BotNoise.HashSigned(seed + 913, maneuverId) * Predictive.styleVariation * Lerp(1.15f, 0.55f, Skill);
        styledManeuver = maneuverId;
    }

    float PreferredSlipFor(int corner)
    {
        float slip = SmoothStep(Predictive.sweeperSlipDegrees, Predictive.hairpinSlipDegrees, Corners[corner].severity)
            * (1f + maneuverStyleVariation) * (IsDriftLead ? LeadAngleScale : Lerp(0.75f, 1.1f, Skill));
        // A hairpin's 48 degrees become 52.8 at full skill, but a car capable of 45 is held to
        // 42.3. The floor of 6 keeps the upper limit above the lower one.
        return Clamp(slip, 4f, MathF.Max(6f, driftAngleCapability * Predictive.slipCapabilityFraction));
    }

    float PreferredCommitFor(int corner)
    {
        float style = IsDriftLead ? settings.StyleCommitFor(Corners[corner].severity) : strategy[corner].StyleCommit;
        float flair = Clamp(Lerp(0.84f, 1f, Profile.driftFlamboyance) + 0.25f * maneuverStyleVariation, 0.72f, 1f);
        return Clamp(mistakes.CommitFactor(corner) * MathF.Max(style, Predictive.maximumCommit * flair), 0f, Predictive.maximumCommit);
    }
}
