/*
 * Runs the ghost from loading to vanishing. Bind loads a run and builds the object, OnRunStarted
 * sets the clock back and lets it drive, and OnFrame moves it and refreshes its look. Playback
 * ends when the frames run out; OnRunFinished fades out a ghost that is still shown. The event
 * handlers mostly set flags such as playing, vanishing and newBestWaiting, and OnFrame acts on
 * them.
 */
using Vantor.Race;

namespace Vantor.Replay;

// Plays the ghost in step with the run's clock. It looks like any car from afar, and turns into a shell where it would be in the way.
public sealed partial class GhostCar
{
    /// <summary>
    /// Within 1.5 m the ghost is wholly a shell, beyond 4 m wholly a car. At a fade speed of 4 per
    /// second a full change takes a quarter of a second.
    /// </summary>
    const float FullGhostMetres = 1.5f, FullyRealMetres = 4f, FadeSpeed = 4f, ShellGroundOpacity = 0.35f;
    const float GridMergeSeconds = 2.25f, VanishSeconds = 0.45f, VanishFadeSeconds = 0.15f;

    GameManager game;
    bool playing, vanishing, newBestWaiting;
    /// <summary>
    /// A ghostFade of 0 is the real car and 1 the shell. playbackTime is below zero while the start
    /// delay runs.
    /// </summary>
    float playbackTime, ghostFade = 1f, cameraProximity, vanishElapsed;
    Vector3 rankedGridOffset;

    public static GhostCar? Instance { get; private set; }

    /// <summary>The ghost's own answers are fresh when the HUD asks.</summary>
    protected override int Order => HookOrder.Input;

    bool IsShown => ghostGO.IsAlive() && ghostGO.Active;

    public bool TryGetPosition(out Vector3 position) => TryGetPose(out position, out _);

    public bool TryGetPose(out Vector3 position, out Quaternion rotation)
    {
        // A ghost that is hidden or no longer playing gives false, with the origin and no
        // rotation.
        bool driving = playing && IsShown;
        (position, rotation) = driving ? (ghostGO.Position, ghostGO.Rotation) : (Vector3.Zero, Quaternion.Identity);
        return driving;
    }

    public bool TryGetHeadlightColor(out Color color)
    {
        color = default;
        return ghostVisuals.IsAlive() && ghostVisuals.TryGetHeadlightColor(out color);
    }

    protected override void OnEnable()
    {
        (Instance, game) = (this, GameManager.Instance);
        FinishLineTrigger.RunStarted += OnRunStarted;
        FinishLineTrigger.RunFinished += OnRunFinished;
        GhostRecorder.NewGhostSaved += OnNewGhostSaved;
        game?.ContentSpawned += Bind;
        game?.StateChanged += OnStateChanged;
        // The player's car may be there already, in which case no ContentSpawned needs to come.
        Bind();
    }

    protected override void OnDisable()
    {
        // If another ghost has taken over Instance in the meantime, it must stay.
        if (Instance == this) Instance = null;
        FinishLineTrigger.RunStarted -= OnRunStarted;
        FinishLineTrigger.RunFinished -= OnRunFinished;
        GhostRecorder.NewGhostSaved -= OnNewGhostSaved;
        game?.ContentSpawned -= Bind;
        game?.StateChanged -= OnStateChanged;
    }

    protected override void OnFrame()
    {
        // Bind destroys the ghost object, so a new best waits for the fade to end. This stands
        // before the alive check because there may be no old ghost at all.
        if (newBestWaiting && !vanishing) Bind();
        if (!ghostGO.IsAlive()) return;
        if (playing) Advance(Time.Frame);
        // A vanishing ghost still drives on through Advance, but its fade runs on unscaled time
        // and lasts as long in slow motion.
        if (vanishing) TickVanish(Time.UnscaledFrame);
        else if (IsShown) UpdateAppearance(Time.Frame);
    }

    void Bind()
    {
        // Without a player car newBestWaiting stays set, and OnFrame tries again.
        if (game?.PlayerCar is not { } player) return;
        DestroyGhostObject();
        if (newBestWaiting) (run, newBestWaiting) = (null!, false);
        if (LoadForRace()) BuildGhostObject(player);
    }

    // The old ghost fades first, and the frame of the finish has enough to do. One that was armed stays, and need not be built again.
    void OnNewGhostSaved() => newBestWaiting = armed?.TrackKey != trackKey;

    void OnStateChanged(GameState state)
    {
        if (state == GameState.Loading) DestroyGhostObject();
    }

    void OnRunStarted()
    {
        (stagedLook, vanishing) = (StagedLook.None, false);
        if (GameManager.IsTwoPlayerRace) DestroyGhostObject();
        if (!CanStageFinish) return;

        // A ranked ghost may stand on the grid, away from where its recording begins. The gap has
        // to be measured before HoldAtStart moves the car; Show then closes it over the first 2.25
        // seconds.
        rankedGridOffset = RankedContext.IsActive && IsShown ? ghostGO.Position - run.Frames[0].Position : Vector3.Zero;
        (playbackTime, abreast) = (-Delay, 0);
        (playing, ghostGO.Active) = (true, true);
        ghostWheels?.Reset();
        HoldAtStart();
    }

    void OnRunFinished()
    {
        // A hidden ghost has nothing to fade and just stops.
        if (IsShown) (vanishing, vanishElapsed) = (true, 0f);
        else Stop();
    }

    void Advance(float dt)
    {
        playbackTime += dt;
        // Counted in frames: at an interval of 0.05 s, 1.2 s is place 24. Below zero the delay is
        // still running, and the ghost waits in its first pose.
        float place = playbackTime / Puppet.Interval(run.FrameInterval);
        if (place < 0f) HoldAtStart();
        else if (place < run.Frames.Length) Show(dt);
        else Stop();
    }

    void HoldAtStart()
    {
        ghostGO.SetPose(run.Frames[0].Position + rankedGridOffset, run.Frames[0].Rotation.Normalized());
        ghostEffects.ResetMotion();
    }

    void Show(float dt)
    {
        ReplayTrack.Moment moment = motion.At(playbackTime);
        ReplayFrame frame = moment.Frame;
        Vector3 offGrid = rankedGridOffset * (1f - Maths.SmoothRamp(0f, GridMergeSeconds, playbackTime));
        ghostGO.SetPose(frame.Position + offGrid, frame.Rotation);
        // This comes after SetPose because the wheels measure the root's own movement. The
        // velocity added to the position only gives them a direction when the root has hardly
        // moved.
        ghostWheels?.Update(ghostGO, frame.Position, frame.Position + moment.Velocity, dt);
        PushRecordedMotion(moment, dt);
    }

    void PushRecordedMotion(ReplayTrack.Moment moment, float dt)
    {
        ghostEffects.SetMotion(moment.Velocity, moment.AngularVelocity);
        ReplayFrame frame = moment.Frame;
        // Recorded brake pressure lights nothing unless the frame also carries the brake light
        // flag.
        float brake = frame.HasFlag(ReplayFrame.BrakeLights) ? frame.Brake : 0f;
        ghostVisuals?.UpdateBrakeLights(dt, brake);
        ghostRearGlow?.SetReplayBrakePressure(brake);
    }

    void Stop()
    {
        // The object stays visible where it is; hiding it is left to TickVanish.
        playing = false;
        ghostEffects.OrNull()?.ResetMotion();
    }

    void UpdateAppearance(float dt)
    {
        // A ghost staged as real ignores the player. An unstaged one goes by distance, 1 m giving
        // 1 and 5 m giving 0. A staged shell, or an unstaged ghost without a player car, stays a
        // shell.
        float nearPlayer = stagedLook switch
        {
            StagedLook.Real => 0f,
            StagedLook.None when game?.PlayerCar is { } player => 1f - Maths.SmoothRamp(FullGhostMetres, FullyRealMetres, MetresTo(player)),
            _ => 1f,
        };
        // At the player's own pace it stays right behind him for seconds, or right before the bonnet, and would lie over the road.
        float nearCamera = Camera.Main is { } camera ? NearCarFade.Share(camera.Node.Position, ghostGO) : 0f;
        if (stagedLook == StagedLook.None) nearPlayer = MathF.Max(nearPlayer, BeforePlayer());
        // The film of the arrivals is there to show it.
        if (game is { IntroCinematicActive: true }) nearPlayer = nearCamera = 0f;

        // The camera's share moves first, since the fade takes the larger of the two and
        // ApplyAppearance reads both.
        cameraProximity = Maths.MoveTowards(cameraProximity, nearCamera, FadeSpeed * dt);
        ghostFade = Maths.MoveTowards(ghostFade, MathF.Max(nearPlayer, cameraProximity), FadeSpeed * dt);
        ApplyAppearance(ghostFade, coverage: 1f);
    }

    /// <summary>1 while the ghost drives between the camera and the player's car, which it must not hide.</summary>
    float BeforePlayer()
    {
        if (game?.PlayerCar is not { } player || Camera.Main is not { } camera) return 0f;
        Vector3 sight = (player.Node.Position - camera.Node.Position).Flat, toGhost = (ghostGO.Position - camera.Node.Position).Flat;
        // The product tells how far along the line of sight the ghost is. With the player 6 m from
        // the camera, a ghost 3 m ahead gives 18, between 0 and 36; at 7 m it gives 42 and is past
        // him.
        bool between = Vector3.Dot(toGhost, sight) > 0f && Vector3.Dot(toGhost, sight) < sight.LengthSquared();
        // Only the distance sideways from the line of sight counts here, not the distance to the
        // player.
        return between ? 1f - Maths.SmoothRamp(FullGhostMetres, FullyRealMetres, toGhost.ProjectOnPlane(sight).Length()) : 0f;
    }

    float MetresTo(Component other) => Vector3.Distance(ghostGO.Position, other.Node.Position);

    void ApplyAppearance(float fade, float coverage)
    {
        // Nearness to the camera thins car and shell alike. With a proximity of 0.25, full fade
        // and full coverage, the last two values are 0.75 and 0.75 * 0.35 = 0.26.
        float clear = 1f - cameraProximity;
        look.Apply(fade, clear * coverage, clear * Maths.Lerp(1f, ShellGroundOpacity, fade));
    }

    void TickVanish(float dt)
    {
        vanishElapsed += dt;
        // The ghost becomes a shell within the first 0.15 s, when coverage is still two thirds,
        // and is gone at 0.45 s.
        ghostFade = Maths.MoveTowards(ghostFade, 1f, dt / VanishFadeSeconds);
        ApplyAppearance(ghostFade, 1f - Maths.Clamp01(vanishElapsed / VanishSeconds));
        if (vanishElapsed < VanishSeconds) return;
        Stop();
        (vanishing, ghostGO.Active) = (false, false);
    }
}
