/*
 * Works out the advice that the guide shows at each place and keeps it for each metre of road.
 * GuidePlanAt first makes sure that the store still fits the road, car, speed profile and line,
 * then fills the two cells around the distance if they are empty and blends them. A cell joins the
 * car's own commit plan, taken from the line's curvature at the planned speed, with how much the
 * choice of line matters there.
 */
using Vantor.Vehicle;

namespace Vantor.Track;

/// <summary>The advice for one place: how hard to commit to a slide, at what angle, and how much the line matters there.</summary>
readonly record struct GuidePlan(float Commit, float AngleDegrees, float Relevance);

// The plan is worked out once for each metre of road, when the guide first reaches it.
public sealed partial class CornerMarkerVisualizer
{
    /// <summary>
    /// A null cell has not been worked out yet.
    /// </summary>
    GuidePlan?[] guidePlan = [];
    (CarController_V2 Car, TrackSpeedBakeData? Profile, object Line) guidePlanFor;

    void FitGuidePlan(CarController_V2 car, TrackSpeedBakeData? profile)
    {
        // The two extra cells let GuidePlanAt read cell + 1 at the road's very end: a length of
        // 100.5 gives 103 cells, and distance 100.5 reads cells 100 and 101.
        int cells = Maths.CeilToInt(road.SplineLength) + 2;
        // A rebuilt line is a new list, so it empties the store even when car and profile are the
        // same.
        if (guidePlan.Length != cells || guidePlanFor != (car, profile, RacingLine))
            (guidePlan, guidePlanFor) = (new GuidePlan?[cells], (car, profile, RacingLine));
    }

    GuidePlan GuidePlanAt(float distance, CarController_V2 car, TrackSpeedBakeData? profile)
    {
        FitGuidePlan(car, profile);
        int cell = Math.Clamp((int)distance, 0, guidePlan.Length - 2);
        var from = guidePlan[cell] ??= FillGuidePlanCell(cell, car, profile);
        var to = guidePlan[cell + 1] ??= FillGuidePlanCell(cell + 1, car, profile);
        // At 42.25 this is 0.25, a quarter of the way from cell 42 to cell 43.
        float share = distance - cell;
        return new GuidePlan(Maths.Lerp(from.Commit, to.Commit, share), Maths.Lerp(from.AngleDegrees, to.AngleDegrees, share),
            Maths.Lerp(from.Relevance, to.Relevance, share));
    }

    GuidePlan FillGuidePlanCell(float distance, CarController_V2 car, TrackSpeedBakeData? profile)
    {
        var commit = EstimateCornerCommitPlan(distance, car, profile);
        return new GuidePlan(commit.PreferredCommit01, commit.PreferredAngleDegrees, LineRelevance01(distance, profile));
    }

    AdaptiveDrivingAssistMath.CornerCommitPlan EstimateCornerCommitPlan(float distance, CarController_V2 car, TrackSpeedBakeData? profile)
    {
        float speed = PlannedSpeed(distance, car, profile);
        // The curvature is taken over the way covered in 0.2 seconds to each side: 5 metres at 25
        // metres a second, but no less than 3 and no more than 7.
        float reach = Math.Clamp(0.2f * speed, 3f, 7f);
        float turningLeft = RacingLineAnalyzer.SignedHorizontalCurvature(RacingLinePointAt(road.AdvanceRaceDistance(distance, -reach)),
            RacingLinePointAt(distance), RacingLinePointAt(road.AdvanceRaceDistance(distance, reach)));
        return car.EvaluateCornerCommitPlan(-turningLeft, speed);
    }

    float PlannedSpeed(float distance, CarController_V2 car, TrackSpeedBakeData? profile)
    {
        TryGetRacingLineOffset(distance, out float offset);
        // Without an allowed speed the car's own target speed stands in. Otherwise 90 km/h with a
        // headroom of 1.1 gives 27.5 metres a second.
        if (!TrySampleAllowedSpeed(distance, offset, profile, out float kmh)) return car.TargetSpeed;
        return kmh / TrackSpeedVehicleModel.KmhPerMetreASecond * Math.Max(0.1f, profile.vehicle?.automaticSpeedHeadroom ?? 1f);
    }

    /// <summary>0 where every line across the road allows about the same speed, 1 where the choice decides.</summary>
    float LineRelevance01(float distance, TrackSpeedBakeData? profile)
    {
        // With no speeds to compare, the line counts in full, so the guide is not faded out for
        // want of data.
        if (profile == null || !profile.TrySampleLineSpeedSpread(road.DriveReversed, distance, out float best, out float worst)) return 1f;
        float negligible = Math.Max(0f, Settings.playerGuideNegligibleGain);
        // Kept above the lower bound so that the ramp has some width even if the settings are
        // equal or reversed.
        float decisive = Math.Max(negligible + 0.005f, Settings.playerGuideDecisiveGain);
        // The gain is a share of the best speed: 100 against 95 gives 0.05.
        return Maths.SmoothRamp(negligible, decisive, (best - worst) / Math.Max(1f, best));
    }
}
