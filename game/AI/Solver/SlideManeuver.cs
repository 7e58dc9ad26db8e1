/*
 * Follows the car from corner to corner and holds the schedule of the slide for the current one.
 * Follow does nothing while the schedule still covers the car; after that it picks the next corner
 * and has LayOut rebuild the schedule from the present distance and speed. A linked corner keeps
 * the Id and joins the slide already under way, while an unlinked one gets a new Id and with it a
 * new style. Watch can cancel the slide between two layouts, and IntentAt and Weave read whichever
 * schedule they are handed.
 */
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.AI;

/// <summary>One corner, or a chain of linked ones. The slide through it is laid out once, corner by corner.</summary>
public sealed partial class SlideManeuver(BotDriver driver, BotRoadGeometry geometry)
{
    /// <summary>A car this far behind its schedule's anchor was put back by hand.</summary>
    const float RewindMetres = 60f;

    /// <summary>With less, the thumb is down.</summary>
    const float LeastCommitment = 0.1f;

    /// <summary>
    /// These are taken from the driver once, at construction; if he were given another object
    /// later, this maneuver would go on using the old one.
    /// </summary>
    readonly CarController_V2 car = driver.Car;
    readonly RaceTrackData road = driver.TrackData;
    readonly CornerStrategy strategy = driver.Strategy;
    readonly PredictiveDriftProfile settings = driver.Settings.predictiveDrift;

    DriftSchedule schedule;
    int corner = -1, styled = -1;
    float angleCapability = 45f;
    bool isSliding;

    /// <summary>
    /// Returned by reference, so a reader who holds on to it sees the next layout replace the
    /// values. A plan that is to be held against its own schedule needs a copy.
    /// </summary>
    public ref readonly DriftSchedule Schedule => ref schedule;
    public int Id { get; private set; }

    /// <summary>-1 for none.</summary>
    public int Corner => corner;
    public float StyleVariation { get; private set; }
    public float LineError => corner >= 0 ? strategy[corner].LineError : 0f;

    /// <param name="cursor">The car's place in the geometry.</param>
    /// <returns>Whether another corner's turn has come.</returns>
    public bool Follow(float distance, float speed, int cursor)
    {
        float ahead = geometry.Ahead(schedule.Anchor, distance);
        if (schedule.Valid && schedule.Chain == Id && ahead >= -RewindMetres && ahead <= schedule.End) return false;
        int before = corner;
        // Must be settled before LayOut overwrites the schedule that holds the link.
        bool isJoined = schedule.HasNext && ahead >= -RewindMetres;
        corner = isJoined ? strategy[corner].Next : road.CornerIndexAt(distance, 0f);
        if (corner < 0) corner = road.NextCornerAfter(distance);
        if (corner < 0 && geometry.Loop && road.Corners.Count > 0) corner = 0;
        // The id has to change before LayOut, which stamps it on the schedule and compares it with
        // styled. A car put back before the same corner keeps its id, and so its style.
        if (corner != before && !isJoined) Id++;
        LayOut(distance, speed, cursor, isJoined);
        return corner != before;
    }

    /// <summary>A slide that was caught is over: thrown anew in the same bend, the car would wag its tail.</summary>
    public void Watch(in DriftIntent intent, float slip, float commitment)
    {
        // Without a demand for slip, as in Prepare, Transition or Exit, a small angle says nothing
        // about a caught slide.
        if (driver.IsDriftLead || !intent.DemandsSlip) return;
        // Slip counts in the corner's own direction: at -1, a slip of -30 degrees meets a minimum
        // of 24. Once that was reached, falling short with the thumb down clears Requested, and
        // the intent is Straight until the next layout. HasNext is left alone, so a linked corner
        // is still joined.
        if (intent.Direction * slip >= intent.MinimumSlip) isSliding = true;
        else if (isSliding && commitment < LeastCommitment) schedule.Requested = false;
    }

    /// <param name="isJoined">The slide goes on from the corner before.</param>
    void LayOut(float distance, float speed, int cursor, bool isJoined)
    {
        isSliding = false;
        // With no corner the end is infinitely far, so only a car more than RewindMetres behind
        // the anchor brings on another layout.
        schedule = new DriftSchedule { Valid = true, Chain = Id, Corner = corner, Anchor = distance, ExitTo = float.PositiveInfinity };
        if (corner < 0) return;
        var bend = road.Corners[corner];
        float entry = geometry.Ahead(distance, bend.entryDistance), apex = geometry.Ahead(distance, bend.apexDistance);
        float exit = geometry.Ahead(distance, bend.exitDistance);
        schedule.ExitTo = exit + 1f;
        if (!strategy[corner].Slides) return;

        // The capability and the style have to be known before the preferred slip is worked out
        // for this corner and, in LinkTo, for the next.
        angleCapability = car.MaximumDriftAngle;
        if (styled != Id) DrawStyleVariation();
        schedule.Requested = true;
        schedule.Direction = Sign(bend.direction);
        schedule.PreferredSlip = PreferredSlipFor(corner);
        schedule.Commitment = PreferredCommitFor(corner);

        float establish = Clamp(settings.establishSeconds * speed, 10f, 45f);
        schedule.PrepareFrom = entry - 1.9f * establish;
        schedule.EntryFrom = entry - establish;
        schedule.EstablishBy = Lerp(entry, apex, 0.2f);
        if (isJoined) JoinAsEstablished();
        else TryPlanFeint(speed, cursor);

        schedule.SustainTo = Lerp(apex, exit, settings.exitStart01);
        schedule.ExitTo = exit + Clamp(0.5f * speed, 8f, 24f);
        if (strategy[corner].Next is >= 0 and int next && strategy[next].Slides) LinkTo(next, apex, exit, speed);
    }

    void JoinAsEstablished()
    {
        schedule.EstablishBy = MathF.Min(schedule.EstablishBy, 0f);
        schedule.EntryFrom = MathF.Min(schedule.EntryFrom, -1f);
        schedule.PrepareFrom = MathF.Min(schedule.PrepareFrom, schedule.EntryFrom);
    }

    void LinkTo(int next, float apex, float exit, float speed)
    {
        var bend = road.Corners[next];
        float nextEntry = geometry.Ahead(schedule.Anchor, bend.entryDistance), nextApex = geometry.Ahead(schedule.Anchor, bend.apexDistance);
        schedule.HasNext = true;
        // Once HasNext is set, End reads CarryTo or TransitionTo instead of this.
        schedule.ExitTo = 0f;
        schedule.NextDirection = Sign(bend.direction);
        schedule.NextSlip = PreferredSlipFor(next);
        schedule.NextCommitment = PreferredCommitFor(next);
        schedule.Opposite = schedule.NextDirection != schedule.Direction;
        if (!schedule.Opposite)
        {
            // Same way round: with the next entry at 60 m and its apex at 80 m, the slide is
            // carried from this exit to 67 m.
            schedule.SustainTo = exit;
            schedule.CarryTo = Lerp(nextEntry, nextApex, 0.35f);
            return;
        }
        float swing = MathF.Max(settings.transitionSeconds * speed, 6f);
        float swung = MathF.Min(nextApex, (exit + nextEntry) / 2f + 0.35f * swing);
        schedule.SustainTo = MathF.Max(apex, swung - swing);
        // Apexes at 20 and 21 m would leave 1 m for the swing; it gets 2 m, so that the transition
        // has a length to blend over.
        schedule.TransitionTo = MathF.Max(schedule.SustainTo + 2f, swung);
    }

    void TryPlanFeint(float speed, int cursor)
    {
        // Too late when the entry is less than 0.35 s away. The draw depends only on seed and Id,
        // so laying out the same maneuver again does not roll the dice anew.
        if (schedule.EntryFrom <= 0.35f * speed || BotNoise.Hash01(driver.Seed + 1907, Id) >= settings.entryFeintChance) return;
        float room = MathF.Min(geometry.HalfLeft[cursor], geometry.HalfRight[cursor])
            - float.Hypot(car.BodyHalfWidth, car.BodyHalfLength) - settings.clearanceMargin - settings.modelErrorBudget;
        bool free = MathF.Min(car.LeftVisualAngleLimit, car.RightVisualAngleLimit) > 4f && MathF.Abs(car.UpcomingCurvature) < 0.008f;
        if (!free || room <= 2f * settings.entryFeintMetres) return;
        schedule.FeintFrom = MathF.Max(schedule.PrepareFrom, schedule.EntryFrom - MathF.Max(0.7f * speed, 10f));
        schedule.FeintTo = schedule.EntryFrom;
        schedule.FeintAmplitude = MathF.Min(settings.entryFeintMetres, 0.25f * room);
    }

    void DrawStyleVariation()
    {
        // Skill steadies the style: the hash is scaled by 0.207 at skill 0 and by 0.099 at skill
        // 1.
        StyleVariation = BotNoise.HashSigned(driver.Seed + 913, Id) * settings.styleVariation * Lerp(1.15f, 0.55f, driver.Skill);
        styled = Id;
    }

    float PreferredSlipFor(int index)
    {
        float slip = SmoothStep(settings.sweeperSlipDegrees, settings.hairpinSlipDegrees, road.Corners[index].severity)
            * (1f + StyleVariation) * (driver.IsDriftLead ? driver.LeadAngleScale : Lerp(0.75f, 1.1f, driver.Skill));
        return Clamp(slip, 4f, MathF.Max(6f, angleCapability * settings.slipCapabilityFraction));
    }

    float PreferredCommitFor(int index)
    {
        float style = driver.IsDriftLead ? driver.Settings.StyleCommitFor(road.Corners[index].severity) : strategy[index].StyleCommit;
        float flair = Clamp(Lerp(0.84f, 1f, driver.Profile.driftFlamboyance) + 0.25f * StyleVariation, 0.72f, 1f);
        // Flamboyance sets a floor under the style: at 0, with no variation, it is 0.94 * 0.84 =
        // 0.79, so a style of 0.5 is raised to that. A mistake's factor comes after the floor and
        // can take the result below it.
        return Clamp(driver.Mistakes.CommitFactor(index) * MathF.Max(style, settings.maximumCommit * flair), 0f, settings.maximumCommit);
    }
}
