/*
 * Turns a cast and an anchor distance into parking marks, and can stand the cast on them at once.
 * ComputeMarks picks a layout, keeps its anchor off the ends of an open road and fits each mark to
 * the road's width. Pose places the members on those marks and averages where they stand, for
 * framing. RaceEndingDirector uses the same marks, but has live cars roll to them.
 */
using Vantor.AI;
using Vantor.Replay;
using Vantor.Track;
using Vantor.Vehicle;

namespace Vantor.Race;

/// <summary>The parking marks behind the results, for one car, a duel or a pack.</summary>
public static class FinishStage
{
    const float EdgeClearance = 1.5f, EndMargin = 4f;

    // Metres along the road from the anchor, and to the right.
    public static readonly Vector2[] Solo = [new(0f, 0f), new(-6f, 2.2f)];
    public static readonly Vector2[] Duel = [new(0f, -1.5f), new(-4.5f, 1.7f)];
    public static readonly Vector2[] Pack = [new(0f, 0f), new(-5f, -2.3f), new(-5.5f, 2.3f), new(-9.5f, 0f)];

    /// <summary>
    /// Refilled by each call of Pose, so nothing may hold on to its marks between calls.
    /// </summary>
    static readonly List<StageMark> MarkBuffer = new(4);

    /// <summary>
    /// Marks follow the order of the cast, and members beyond the layout get none: of five cars,
    /// four stand on Pack.
    /// </summary>
    public static bool ComputeMarks(RaceTrack road, IReadOnlyList<StagedCar> cast, float anchorDistance, List<StageMark> marks)
    {
        marks.Clear();
        if (!road.IsAlive() || cast is not { Count: > 0 }) return false;
        // A pair is a duel only if its second member is no ghost. A ghost takes the second Solo
        // mark, 6 m back.
        Vector2[] layout = cast.Count > 2 ? Pack : cast is [_, { Role: not StageRole.Ghost }] ? Duel : Solo;
        float anchor = ClampAnchor(road, anchorDistance, layout);
        // Only asks whether the road has a point at the anchor; the marks are worked out from
        // distances.
        if (!road.GetPointAtDistance(anchor, out _, out _, out _)) return false;
        for (int i = 0; i < Math.Min(cast.Count, layout.Length); i++)
        {
            float distance = road.AdvanceRaceDistance(anchor, layout[i].X);
            marks.Add(new StageMark(i, distance, Lateral(road, distance, layout[i].Y)));
        }
        return true;
    }

    /// <summary>Stands the cast on its marks at once. The span is the depth of the formation behind its first mark.</summary>
    public static bool Pose(RaceTrack road, IReadOnlyList<StagedCar> cast, float anchorDistance,
        out Vector3 focus, out float focusDistance, out float span, out Vector3 litPoint, out Vector3 litUp)
    {
        focus = Vector3.Zero;
        focusDistance = anchorDistance;
        span = 0f;
        litPoint = Vector3.Zero;
        litUp = Vector3.Up;
        if (!ComputeMarks(road, cast, anchorDistance, MarkBuffer)) return false;
        (float first, float alongSum, int placed) = (MarkBuffer[0].Distance, 0f, 0);
        foreach (StageMark mark in MarkBuffer)
        {
            StagedCar member = cast[mark.CastIndex];
            // A member that can't be placed is left out of the averages and the span, so the focus
            // fits those that stand there.
            if (!Place(road, member, mark.Distance, mark.Lateral) || member.Root is not { } root) continue;
            if (mark.CastIndex == 0)
                (litPoint, litUp) = (SurfacePoint(road, mark.Distance, mark.Lateral, out Vector3 point) ? point : root.Position, root.Up);
            // Negative behind the first mark, hence the minus below: a fully placed Pack gives a
            // span of 9.5.
            float along = road.SignedDistanceDelta(first, mark.Distance);
            focus += root.Position;
            alongSum += along;
            span = MathF.Max(span, -along);
            placed += 1;
        }
        if (placed == 0) return false;
        (focus, focusDistance) = (focus / placed, road.AdvanceRaceDistance(first, alongSum / placed));
        return true;
    }

    /// <summary>
    /// The driver is stopped before the move and the car frozen after it, so that it stays on its
    /// mark. False means that nobody stands there.
    /// </summary>
    public static bool Place(RaceTrack road, StagedCar member, float distance, float lateral)
    {
        if (member.IsPlayback) return StagePlayback(road, member, distance, lateral);
        if (member.Car.OrNull() is not { } car) return false;
        car.Node.Active = true;
        StopDriver(car);
        car.TeleportToDistance(distance, 0f, lateral);
        car.SetFrozen(true);
        return true;
    }

    /// <summary>
    /// The height comes from the rendered surface where that is known, otherwise from the road's
    /// own point moved sideways.
    /// </summary>
    public static bool SurfacePoint(RaceTrack road, float distance, float lateral, out Vector3 point)
    {
        bool found = road.GetPointAtDistance(distance, out point, out _, out Vector3 right);
        point += right * lateral;
        if (found && road.GetRenderSurfaceHeightAtDistance(distance, lateral, out float height)) point.Y = height;
        return found;
    }

    public static bool MarkSurface(RaceTrack road, StageMark mark, out Vector3 point, out Vector3 up)
    {
        bool found = road.GetPointAtDistance(mark.Distance, out _, out Vector3 tangent, out Vector3 right);
        up = found ? RaceTrack.SurfaceUp(tangent, right, road.GetCrossSlopeAtDistance(mark.Distance)) : Vector3.Up;
        return SurfacePoint(road, mark.Distance, mark.Lateral, out point);
    }

    /// <summary>
    /// Measured by the narrower side, so the limit is the same left and right. With half widths of
    /// 3 and 4, a wanted 2.3 becomes 1.5; below 1.5 the car stands in the middle.
    /// </summary>
    public static float Lateral(RaceTrack road, float distance, float wanted)
    {
        road.GetHalfWidthsAtDistance(distance, out float left, out float right);
        return Maths.ClampSigned(wanted, MathF.Max(0f, MathF.Min(left, right) - EdgeClearance));
    }

    /// <summary>
    /// Leaves room for the rearmost mark too: Pack reaches 9.5 back, so on an open road of 500 m
    /// its anchor stays between 13.5 and 496. A loop has no ends, and a road too short for both
    /// margins keeps the anchor as given.
    /// </summary>
    public static float ClampAnchor(RaceTrack road, float anchor, Vector2[] layout)
    {
        float lower = EndMargin - MathF.Min(0f, layout.Min(static mark => mark.X)), upper = road.SplineLength - EndMargin;
        return road.ClosedLoop || upper <= lower ? anchor : Maths.Clamp(anchor, lower, upper);
    }

    internal static bool StagePlayback(RaceTrack road, StagedCar member, float distance, float lateral)
    {
        if (GhostCar.Instance is not { CanStageFinish: true } ghost) return false;
        ghost.StageOnRoad(road, distance, lateral, asShell: member.Role == StageRole.Ghost);
        return true;
    }

    internal static void StopDriver(CarController_V2 car) => car.Node.Get<BotDriver>()?.SetRaceActive(false);
}
