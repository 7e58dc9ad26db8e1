/*
 * Draws a few ribbons whose heads start on points of the car's surface, slide backwards and are
 * let go into the world behind the tail. RebuildSurfacePoints gathers baked samples and thins them
 * to a small spread set, which must exist before a line picks its point. Each late frame turns
 * speed and nitro into one intensity, then takes every line through AdvancePhase, MoveHead and its
 * ribbon's Tick, in that order. A ribbon is fed positions in the car's space until its line
 * detaches and in world space afterwards, so the line's Detached flag and the ribbon's frame have
 * to change together.
 */
using Vantor.Environment;
using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>Lines of air that form on a fast car's body, slide back over it and peel off its tail.</summary>
public sealed class BodyWindLinesController : Component
{
    sealed class Line
    {
        public RibbonTrail Ribbon;
        /// <summary>
        /// An index into surfacePoints, to be picked again whenever that list gets too short for
        /// it.
        /// </summary>
        public int PointIndex;
        public bool Emitting, Detached;
        public float Timer, PhaseLength;
        /// <summary>
        /// In world space, and of use only while Detached is set.
        /// </summary>
        public Vector3 DetachedPosition, DetachedVelocity;
    }

    const int surfacePointCount = 12, lineCount = 4, WingRays = 80, WingPoints = 6, BodyRays = 500, BodyPoints = 48;
    const float surfaceOffset = 0.04f, LiftPerMetre = 0.15f;
    const float flyBackSpeedMin = 5f, flyBackSpeedMax = 11f, bodyDepartureMargin = 0.08f, detachedNormalSpeed = 0.7f;
    const float minSpeedKmh = 80f, fullSpeedKmh = 150f, maxAlpha = 0.5f, headWidth = 0.03f;
    const float minTrailDuration = 0.16f, maxTrailDuration = 0.3f;
    const float nitroIntensityFloor = 0.9f, nitroAlphaMultiplier = 1.8f, nitroTrailMultiplier = 1.5f, nitroBlendRate = 8f, SpeedBlendRate = 4f;

    /// <summary>From farther off such thin lines cannot be seen.</summary>
    const float SightMetres = 14f;

    /// <summary>
    /// The shortest and longest phase, in seconds.
    /// </summary>
    static readonly Vector2 emitDuration = new(0.55f, 0.85f), restDuration = new(0.3f, 0.55f);
    static readonly Color tint = new(0.58f, 0.76f, 1f);

    [Authored] public Material lineMaterial;

    /// <summary>Above 0, it stands for the intensity that the speed would give.</summary>
    [Authored] public float debugForceIntensity;

    readonly List<WindLineBakeData.Sample> surfacePoints = [], bakedSamples = [];
    Line[] lines = [];
    IVehiclePresentationSource? source;
    Camera viewCamera;
    float smoothedIntensity, nitroWeight, bodyRearLocalZ;
    bool sourcesDirty;

    protected override int Order => HookOrder.AfterCameras;

    public void SetSource(IVehiclePresentationSource value) => source = value;

    /// <summary>Something was fitted to the car or taken off.</summary>
    public void MarkSourcesDirty() => sourcesDirty = true;

    /// <summary>
    /// Sends each line to rest and its ribbon back to the car's frame. The phase length stays, so a
    /// line waits that long before it emits again.
    /// </summary>
    public void Clear()
    {
        foreach (Line line in lines)
        {
            (line.Emitting, line.Detached, line.Timer) = (false, false, 0f);
            line.Ribbon.BeginFramed(Node);
        }
    }

    protected override void OnCreate() => source ??= Node.Get<CarController_V2>();

    protected override void OnFirstFrame()
    {
        // Has to come before the lines are made, since each of them picks from these points.
        RebuildSurfacePoints();
        Material? material = lineMaterial ?? Assets.Load<Material>("Effects/Airflow");
        var settings = new RibbonTrail.Settings
        {
            headWidth = headWidth, minVertexDistance = 0.02f, maxSamples = 100, tint = tint,
            alphaTaperPower = 1f, widthTaperPower = 0.4f, headFadeFraction = 0.28f,
        };
        lines = new Line[lineCount];
        for (int i = 0; i < lineCount; i++)
        {
            // The random start of the timer keeps the lines from emitting in step.
            lines[i] = new Line
            {
                Ribbon = new($"BodyWindLine_{i}", Node.Layer, material, settings, Node),
                Timer = Chance.Range(0f, restDuration.Y),
                PhaseLength = Chance.Range(restDuration.X, restDuration.Y),
            };
            // The line is already in the array, but PickSpreadPoint passes over it and over the
            // slots still null.
            lines[i].PointIndex = PickSpreadPoint(lines[i]);
        }
    }

    protected override void OnDisable()
    {
        if (!ReplayPause.Halts(this, source)) Clear();
    }

    protected override void OnDestroy()
    {
        foreach (Line line in lines) line.Ribbon.Destroy();
    }

    protected override void OnLateFrame()
    {
        // Fitted parts are looked at here, once a frame at most, and before the count of points is
        // tested.
        if (sourcesDirty) RebuildSurfacePoints();
        if (!source.IsAlive() || surfacePoints.Count < 2) return;

        smoothedIntensity = Smooth.Towards(smoothedIntensity, SmoothRamp(minSpeedKmh, fullSpeedKmh, source.SpeedKmh), SpeedBlendRate, Time.Frame);
        nitroWeight = Smooth.Towards(nitroWeight, NitroColours.IsNitroBurning(source) ? 1f : 0f, nitroBlendRate, Time.Frame);
        float intensity = debugForceIntensity > 0f ? debugForceIntensity : Clamp01(smoothedIntensity);
        // Nitro lifts a weak intensity towards 0.9 and leaves a stronger one alone. At 0.2 with
        // half the weight it gives 0.2 + 0.7 * 0.5 = 0.55.
        intensity += (MathF.Max(intensity, nitroIntensityFloor) - intensity) * nitroWeight;
        // Only the intensity drops to zero. The lines still tick, so phases go on and old trails
        // can run out.
        if (GroundFx.ViewMetres(Node.Position) > SightMetres) intensity = 0f;

        Color colour = NitroColours.ResolveWindTint(source, tint);
        Vector3 view = (EnvironmentCameraResolver.CachedMain(ref viewCamera)?.Node ?? Node).Forward, right = Node.Right;
        float flyBack = Lerp(flyBackSpeedMin, flyBackSpeedMax, intensity);
        // From 0.16 s up to 0.3 s at full intensity, and 0.45 s with full nitro on top.
        float fade = Lerp(minTrailDuration, maxTrailDuration, intensity) * Lerp(1f, nitroTrailMultiplier, nitroWeight);
        float opacity = maxAlpha * intensity * Lerp(1f, nitroAlphaMultiplier, nitroWeight);
        foreach (Line line in lines)
        {
            line.Ribbon.SetTint(colour);
            // Comes before MoveHead, as it may choose a new point and reset the ribbon. The
            // envelope is worked out before the phase changes, so a line's first head at a new
            // point has no opacity.
            float envelope = AdvancePhase(line);
            Vector3 head = MoveHead(line, flyBack);
            line.Ribbon.Tick(head, MathF.Min(1f, opacity * envelope), fade, view, right);
        }
    }

    /// <summary>A line emits, rests, and emits again elsewhere. Answers how strongly it emits.</summary>
    float AdvancePhase(Line line)
    {
        line.Timer += Time.Frame;
        float along = Clamp01(line.Timer / MathF.Max(line.PhaseLength, 0.05f));
        // Rises over the first third and falls over the last 40 percent: a phase of 0.6 s is at
        // full strength from about 0.2 s to 0.36 s.
        float envelope = line.Emitting ? SmoothStep(along / 0.33f) * SmoothStep((1f - along) / 0.4f) : 0f;
        if (line.Timer < line.PhaseLength) return envelope;

        line.Emitting = !line.Emitting;
        Vector2 phase = line.Emitting ? emitDuration : restDuration;
        (line.Timer, line.PhaseLength) = (0f, Chance.Range(phase.X, phase.Y));
        // A line going to rest keeps its point and its Detached flag, so a trail let go into the
        // world is not pulled back to the car.
        if (!line.Emitting) return envelope;
        (line.PointIndex, line.Detached) = (PickSpreadPoint(line), false);
        line.Ribbon.BeginFramed(Node);
        return envelope;
    }

    /// <summary>
    /// Answers a place in the car's space while the line is attached and in world space once it is
    /// not, to match the ribbon's frame.
    /// </summary>
    Vector3 MoveHead(Line line, float flyBack)
    {
        WindLineBakeData.Sample start = surfacePoints[line.PointIndex];
        // At 8 m/s, 0.25 s gives 2 m of travel, and the head then stands 0.04 + 0.3 = 0.34 m off
        // its point along the normal.
        float travel = line.Emitting ? flyBack * line.Timer : 0f;
        Vector3 head = start.LocalPosition + start.LocalNormal * (surfaceOffset + LiftPerMetre * travel) + Vector3.Back * travel;
        // Forward is positive Z. With the rear at -2.1 a line lets go at -2.18, just clear of the
        // body.
        if (line.Emitting && !line.Detached && head.Z <= bodyRearLocalZ - bodyDepartureMargin)
        {
            // Place and speed are turned into world space once, and the ribbon is locked in the
            // same step, because the head returned below is already a world position.
            line.Detached = true;
            line.DetachedPosition = Node.PointToWorld(head);
            line.DetachedVelocity = Node.DirectionToWorld(start.LocalNormal) * detachedNormalSpeed - Node.Forward * flyBack;
            line.Ribbon.LockToWorld();
        }
        if (!line.Detached) return head;
        // The head drifts only while emitting; at rest it stays put and the trail fades there.
        if (line.Emitting) line.DetachedPosition += line.DetachedVelocity * Time.Frame;
        return line.DetachedPosition;
    }

    void RebuildSurfacePoints()
    {
        sourcesDirty = false;
        // A wing without samples of its own is searched once; the component added to it serves
        // later rebuilds.
        if (Node.FindDescendant("SpoilerVisual") is { } wing && wing.Get<WindLineBakeData>() == null)
            wing.Add(WindLineBakeData.Bake(wing, WingRays, WingPoints));
        WindLineBakeData.Collect(Node, bakedSamples, out Bounds body);
        // Too few samples to spread lines over, so the whole car is searched now and the result
        // stays on its node.
        if (bakedSamples.Count < 2)
        {
            Log.Warning($"[BodyWindLines] '{Node.Name}' has no baked WindLineBakeData, so its surface is searched now.");
            Node.Add(WindLineBakeData.Bake(Node, BodyRays, BodyPoints));
            WindLineBakeData.Collect(Node, bakedSamples, out body);
        }
        // The first sample from an attachment is handed over as the starting index, or -1 when
        // there is none.
        WindLineBakeData.FarthestPointSample(
            bakedSamples, surfacePoints, surfacePointCount, bakedSamples.FindIndex(sample => sample.FromAttachment));
        bodyRearLocalZ = body.Min.Z;
        // The new list may be shorter than the old, and MoveHead uses the index unchecked.
        foreach (Line line in lines)
            if (line.PointIndex >= surfacePoints.Count) line.PointIndex = PickSpreadPoint(line);
    }

    /// <summary>A random point, and rather one far from those of the other lines.</summary>
    int PickSpreadPoint(Line line)
    {
        const int Draws = 6;
        // Zero is no valid index here either, but OnLateFrame moves no line with fewer than two
        // points.
        if (surfacePoints.Count == 0) return 0;
        (int best, float farthest) = (Chance.Range(0, surfacePoints.Count), -1f);
        for (int draw = 0; draw < Draws; draw++)
        {
            int index = Chance.Range(0, surfacePoints.Count);
            float nearest = float.MaxValue;
            foreach (Line other in lines)
            {
                if (other == null || other == line || other.PointIndex >= surfacePoints.Count) continue;
                nearest = MathF.Min(nearest,
                    Vector3.DistanceSquared(surfacePoints[index].LocalPosition, surfacePoints[other.PointIndex].LocalPosition));
            }
            // Of six draws, the one whose nearest neighbour among the other lines is farthest away
            // wins.
            if (nearest > farthest) (best, farthest) = (index, nearest);
        }
        return best;
    }
}
