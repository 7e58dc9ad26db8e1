namespace Vantor.Race;

public sealed partial class ChaseCameraController
{
    const float SpeedEffectStartKmh = 80f, SpeedEffectFullKmh = 250f, SpeedDollySmoothTime = 0.65f, SpeedDollyReleaseSmoothTime = 1.1f;
    const float GForceFrequency = 2.2f, GForceDampingRatio = 0.62f, GForceInputResponse = 8f, GForceMaxG = 1.6f, GFirmCarGain = 1.7f;
    const float Gravity = 9.81f, LongestSpringFrame = 0.1f, SpringStep = 1f / 120f;
    const float FacingChordBack = 4f, FacingChordAhead = 9f, SlopePitchInfluence = 0.7f, MaxSlopePitch = 14f, SlopeSmoothTime = 0.45f;
    const float DriftCamTravelInfluence = 0.8f, DriftCamMaxYawDegrees = 45f, DriftCamSmoothTime = 0.3f;
    const float RoadTurnSmoothTime = 0.1f, TurnRate = 8f, SlowTurnRate = 1.5f, SlowTurnKmh = 20f, PromptTurnKmh = 70f, MostAcrossRoad = 40f;
    const float RoadSearchRadius = 12f, DefaultNitroBlendSpeed = 12f;

    Damped speedDolly01, nitroPushInMeters, driftCamYaw, slopePitch, roadHeading;

    // In g: x sideways, y along the car.
    Vector2 gInput, gForce, gForceVelocity;
    float currentNitroFov, renderDistanceAlongSpline;
    bool hasRenderDistance;

    // Degrees: how far the view has yet to turn after the car, and how far that pointed off the road.
    float turnLag, lastAcross;
    uint teleportRevision;

    /// <summary>The shown car's distance along the road, which unlike the car's own moves between physics steps.</summary>
    public float RenderDistanceAlongSpline => hasRenderDistance ? renderDistanceAlongSpline : Car?.RoadDistance ?? 0f;

    float TargetSpeedDolly01 => Maths.SmoothRamp(SpeedEffectStartKmh, SpeedEffectFullKmh, Car?.SpeedKmh ?? 0f);

    float TargetSlopePitch
    {
        get
        {
            Vector3 chord = RoadChordDirection();
            float level = chord.Flat.Length();
            float climb = level < 0.001f ? 0f : MathF.Atan2(chord.Y, level) * Maths.Rad2Deg;
            return Maths.Clamp(SlopePitchInfluence * climb, -MaxSlopePitch, MaxSlopePitch);
        }
    }

    float RoadHeading => Turn.Heading(RoadChordDirection());

    float AcrossRoad => Maths.DeltaAngle(roadHeading.Value, Turn.Heading(Facing(Target)));

    // A firm car hardly leans, so the camera must say more.
    float GForceGain => carVisuals.IsAlive() ? Maths.Lerp(1f, GFirmCarGain, carVisuals.RideFirmness01) : 1f;

    bool IsBoosting => Car!.Nitro is { Active: true, IsSuspended: false };

    static float SoftLimitG(float g) => GForceMaxG * MathF.Tanh(g / GForceMaxG);

    void ResetSignals()
    {
        teleportRevision = Car?.TeleportRevision ?? 0;
        hasRenderDistance = false;
        UpdateRoadProgress();
        (speedDolly01, slopePitch) = (new Damped(TargetSpeedDolly01), new Damped(TargetSlopePitch));
        nitroPushInMeters = driftCamYaw = default;
        gInput = gForce = gForceVelocity = Vector2.Zero;
        currentNitroFov = turnLag = 0f;
        roadHeading = new(RoadHeading);
        lastAcross = AcrossRoad;
        ResetAcceleration();
    }

    internal void UpdateSignals(float dt)
    {
        // Behind a car that was set down anew the lens is at once.
        if (Car is { } shown && shown.TeleportRevision != teleportRevision) ResetSignals();
        UpdateRoadProgress();
        speedDolly01.Toward(TargetSpeedDolly01, rising: SpeedDollySmoothTime, falling: SpeedDollyReleaseSmoothTime, dt);
        UpdateAcceleration(dt);
        UpdateGForce(dt);
        UpdateNitro(dt);
        UpdateDriftYaw(dt);
        UpdateTurnLag(dt);
        slopePitch.Toward(TargetSlopePitch, SlopeSmoothTime, dt);
    }

    internal void UpdateRoadProgress()
    {
        float hint = RenderDistanceAlongSpline;
        hasRenderDistance = road.IsAlive() && Car != null;
        if (!hasRenderDistance) return;
        bool found = road.GetNearestSplinePointNear(Target.Position, hint, out _, out _, out _, out float distance, RoadSearchRadius);
        renderDistanceAlongSpline = found ? distance : Car!.RoadDistance;
    }

    void UpdateGForce(float dt)
    {
        const float Omega = 2f * MathF.PI * GForceFrequency;
        if (dt <= 0f) return;
        Vector2 raw = Car != null && carVisuals.IsAlive()
            ? new Vector2(SoftLimitG(carVisuals.CorneringLoad / Gravity), SoftLimitG(Car.LongitudinalAcceleration / Gravity))
            : Vector2.Zero;
        gInput = Smooth.Towards(gInput, float.IsFinite(raw.X + raw.Y) ? raw : Vector2.Zero, GForceInputResponse, dt);
        for (float left = MathF.Min(dt, LongestSpringFrame); left > 0f; left -= SpringStep)
        {
            float step = MathF.Min(left, SpringStep);
            gForceVelocity += ((gInput - gForce) * (Omega * Omega) - 2f * GForceDampingRatio * Omega * gForceVelocity) * step;
            gForce += gForceVelocity * step;
        }
    }

    void UpdateNitro(float dt)
    {
        (float fovAdd, float pushIn, float rate) = (0f, 0f, DefaultNitroBlendSpeed);
        if (Car?.NitroTuning is { } settings)
        {
            fovAdd = Car.Nitro.EvaluateStageValue(settings.stage1FovAdd, settings.stage2FovAdd, settings.stage3FovAdd);
            pushIn = Car.Nitro.EvaluateStageValue(settings.stage1PushIn, settings.stage2PushIn, settings.stage3PushIn);
            rate = MathF.Max(0.01f, settings.nitroCameraBlendSpeed);
        }
        currentNitroFov = Smooth.Towards(currentNitroFov, fovAdd, rate, dt);
        // Behind other cars a burn pushes for a moment now and then, and each time the lens would lurch.
        nitroPushInMeters.Toward(pushIn, 1f / rate, dt);
    }

    void UpdateDriftYaw(float dt)
    {
        float slide = Car is { IsRunning: true } ? Car.BodyDriftAngle * Car.SlideCommitInput : 0f;
        float goal = Maths.Clamp(DriftCamTravelInfluence * slide, -DriftCamMaxYawDegrees, DriftCamMaxYawDegrees);
        driftCamYaw.Toward(driftCamYaw.Value + Maths.DeltaAngle(driftCamYaw.Value, goal), DriftCamSmoothTime, dt);
    }

    // The view turns with the road at once, and a moment later with what the car does besides: each tap of a key swings its tail, and a rail
    // rattles it. A slow car turns almost on the spot, and the lens behind it would fly round in a wide arc. Of one that stands across the road
    // it keeps to one side, since behind it there is no road.
    void UpdateTurnLag(float dt)
    {
        roadHeading.Toward(roadHeading.Value + Maths.DeltaAngle(roadHeading.Value, RoadHeading), RoadTurnSmoothTime, dt);
        float slow = 1f - Maths.SmoothRamp(SlowTurnKmh, PromptTurnKmh, Car?.SpeedKmh ?? PromptTurnKmh);
        float across = AcrossRoad, aslant = MathF.Abs(across) > 90f ? across - MathF.CopySign(180f, across) : across;
        float goal = slow * (Maths.ClampSigned(aslant, MostAcrossRoad) - aslant);
        turnLag = Smooth.Towards(turnLag + Maths.DeltaAngle(across, lastAcross), goal, MathF.Min(TurnRate, SlowTurnRate / slow), dt);
        lastAcross = across;
    }

    Vector3 RoadChordDirection()
    {
        if (!road.IsAlive()) return Target.Forward;
        if (Car != null && road.GetPointAtDistance(RenderDistanceAlongSpline - FacingChordBack, out Vector3 behind, out _, out _)
            && road.GetPointAtDistance(RenderDistanceAlongSpline + FacingChordAhead, out Vector3 ahead, out _, out _)
            && Vector3.DistanceSquared(behind, ahead) > 1e-4f) return (ahead - behind).Normalized();
        return road.GetNearestSplinePoint(Target.Position, out _, out Vector3 tangent, out _) ? tangent : Target.Forward;
    }
}
