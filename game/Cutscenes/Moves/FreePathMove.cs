/*
 * Drives an actor along a smooth path through lane points and site spots. BuildFreePath gathers
 * the control points and Through samples them into a GroundPath, for which FreePathProfile works
 * out speed, time and slide at each point. Tick turns age into profile time, finds the segment
 * with freeCursor and places the actor, adding slide and spin to its facing. The cursor only moves
 * forward, so the ages given to Tick must not run back. Settle sets the end pose outright and
 * needs no earlier Tick.
 */
namespace Vantor.Cutscenes;

/// <summary>A stunt: a spline through a site at speeds that a car could hold, with a slide, a spin or a crash if asked for.</summary>
sealed class FreePathMove : CarMove
{
    const int FreeSamplesPerSegment = 10;
    const float LaneStep = 6f, SpinRamp = 0.2f;
    const float SpinScreechRate = 360f;    // degrees a second at full volume

    readonly CutsceneHost host;
    readonly GroundPath path;
    readonly FreePathProfile profile;
    readonly float freeRate;
    int freeCursor;
    float lastSpin;
    bool impacted;

    FreePathMove(CutsceneHost host, CutsceneStep step, GroundPath path) : base(host.World, step)
    {
        (this.host, this.path, profile) = (host, path, new FreePathProfile(path, step));
        // Fits the profile's own time to the step's: a path of 6 s by its profile and a Duration
        // of 4 s give 1.5, and the speeds shown grow by the same 1.5.
        freeRate = profile.Times[^1] / Duration;
    }

    public static FreePathMove? BuildFreePath(CutsceneHost host, CutsceneStep step)
    {
        var controls = new List<Vector3>();
        if (step.pathFromRoad) AddLanePoints(host.World, controls, step.fromAlong, step.turnAlong, step.fromLateral);
        foreach (Vector2 spot in step.pathPoints)
        {
            // One spot without a pose gives up the whole path, whereas AddLanePoints just leaves
            // out a road point that has no frame.
            if (!host.World.TrySitePose(step.fromSite, spot, 0f, out Vector3 point, out _)) return null;
            controls.Add(point);
        }
        if (step.pathToRoad) AddLanePoints(host.World, controls, step.turnAlong, step.toAlong, step.toLateral);
        return controls.Count >= 2 && Through(controls) is { Length: > 0.1f } path ? new FreePathMove(host, step, path) : null;
    }

    public override bool Tick(float age, float dt)
    {
        if (age < Step.StartHold)
        {
            // While it waits, the wheels are already turned into the first bend, judged from the
            // headings over the first 3 m and the next 3 m.
            float side = profile.TurnSign(FreePathProfile.TurnWindow);
            float steer = side == 0f ? float.NaN : side * PullOutSteer;
            World.PlaceActorAt(Step.actor, path.Points[0], path.Direction(0f, FacingWindow), 0f, 0f, steer);
            return false;
        }
        float[] times = profile.Times;
        float time = (age - Step.StartHold) * freeRate;
        bool ended = time >= times[^1];
        while (freeCursor < times.Length - 2 && time >= times[freeCursor + 1]) freeCursor++;
        int i = freeCursor;
        // The cursor stops at the last segment, so i + 1 stays in range. A share of 1 serves the
        // end, and also a segment that takes almost no time, which would divide by about zero.
        float share = ended || times[i + 1] - times[i] <= 1e-5f ? 1f : Maths.InverseLerp(times[i], times[i + 1], time);
        float s = Maths.Lerp(path.Along[i], path.Along[i + 1], share), slide = Maths.Lerp(profile.Slides[i], profile.Slides[i + 1], share);
        float spin = SpinAt(s / path.Length), speed = freeRate * Maths.Lerp(profile.Speeds[i], profile.Speeds[i + 1], share);

        // Turning at 180 degrees a second gives 0.5. The ending tick sends 0, or the last volume
        // would stay set.
        if (Step.spinDegrees != 0f && dt > 0f) host.SetScreech(ended ? 0f : Math.Abs(spin - lastSpin) / dt / SpinScreechRate);
        lastSpin = spin;

        // Throttle goes on only where the next point is faster: 0.7 at 10 m/s, full from 17.5 m/s.
        // A slide or a spin overrides this with full load.
        float load = profile.Speeds[i + 1] > profile.Speeds[i] + 0.001f ? Maths.Clamp01(0.3f + 0.04f * speed) : 0f;
        if (Math.Abs(slide) > 1f || spin != 0f) load = 1f;
        if (ended) (load, speed) = (Step.driveAway ? DriveAwayLoad : 0f, Step.impactAtEnd ? 0f : speed);
        Vector3 facing = Turn.AboutUp(slide + spin) * path.Direction(s - FacingWindow, s + FacingWindow);
        World.PlaceActorAt(Step.actor, path.SampleLeg(s), facing, speed, load);

        // The flag is set after this test, so further ticks cause no second impact. The actor is
        // already placed, so its end transform is what gets passed.
        if (ended && Step.impactAtEnd && !impacted) host.Impact(Step, World.ActorTransform(Step.actor));
        impacted |= ended;
        return ended;
    }

    public override void Settle()
    {
        float turn = Step.spinDegrees == 0f ? 0f : SpinAt(1f) + profile.Slides[^1];
        Vector3 endForward = path.Direction(path.Length - FacingWindow, path.Length);
        World.PlaceActorAt(Step.actor, path.Points[^1], Turn.AboutUp(turn) * endForward, 0f, 0f);
    }

    float SpinAt(float share)
    {
        // With a slide, the spin waits for SlipFrom and fills the rest of the path. From 0.5, a
        // share of 0.75 is half of that rest, which the 0.2 ramp turns into 0.44 before easing. A
        // start close to 1 would leave no range to divide by.
        float start = Step.SlipDegrees > 0f ? Step.SlipFrom : 0f;
        float progress = start >= 0.999f ? 1f : MoveCurves.RampThenCruise(Maths.InverseLerp(start, 1f, share), SpinRamp, out _);
        return Step.spinDegrees * CutsceneHost.Ease(Step.spinEase, progress);
    }

    static void AddLanePoints(ICutsceneWorld world, List<Vector3> controls, float from, float to, float lateral)
    {
        // From 10 to 30 takes 4 steps, so five points 5 m apart. Equal ends take 0 steps and give
        // one point.
        int steps = Maths.Approximately(from, to) ? 0 : Maths.CeilToInt(Math.Abs(to - from) / LaneStep);
        for (int i = 0; i <= steps; i++)
        {
            float along = Maths.Lerp(from, to, (float)i / Math.Max(steps, 1));
            if (world.TryRoadFrame(along, out Vector3 centre, out _, out Vector3 right, out _)) controls.Add(centre + right * lateral);
        }
    }

    static GroundPath Through(List<Vector3> controls)
    {
        var path = new GroundPath();
        for (int k = 0; k < controls.Count - 1; k++)
        {
            Vector3 from = controls[k], to = controls[k + 1];
            // An end control has no neighbour on one side, so the other one is mirrored through
            // it.
            Vector3 before = k > 0 ? controls[k - 1] : 2f * from - to, after = k + 2 < controls.Count ? controls[k + 2] : 2f * to - from;
            // Each segment leaves out its own end, as the next one starts there; the very last
            // control is added after the loop. Three controls give 21 points.
            for (int j = 0; j < FreeSamplesPerSegment; j++)
            {
                Vector3 point = CatmullRom(before, from, to, after, (float)j / FreeSamplesPerSegment);
                path.AddLevel(CutscenePoseRules.SnapToDrivingSurface(point));
            }
        }
        path.AddLevel(CutscenePoseRules.SnapToDrivingSurface(controls[^1]));
        return path;
    }

    // The centripetal form, which makes no loops between close points.
    static Vector3 CatmullRom(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3, float share)
    {
        // Knots lie the square root of the distance apart, so 4 m gives 2. The floor keeps them at
        // least 0.01 apart, so that controls on the same spot do not divide by zero in Blend.
        float t1 = Knot(p0, p1), t2 = t1 + Knot(p1, p2), t3 = t2 + Knot(p2, p3), t = Maths.Lerp(t1, t2, share);
        Vector3 a = Blend(p0, p1, 0f, t1), b = Blend(p1, p2, t1, t2), c = Blend(p2, p3, t2, t3);
        return Blend(Blend(a, b, 0f, t2), Blend(b, c, t1, t3), t1, t2);

        static float Knot(Vector3 from, Vector3 to) => MathF.Sqrt(Math.Max(Vector3.Distance(from, to), 0.0001f));

        Vector3 Blend(Vector3 from, Vector3 to, float start, float end) => from + (to - from) * ((t - start) / (end - start));
    }
}
