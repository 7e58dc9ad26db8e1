using Vantor.AI;
using Vantor.Car.Effects;
using Vantor.Car.Look;
using Vantor.Vehicle;

namespace Vantor.Replay;

/// <summary>Plays one recorded car on a copy of it. To that copy's wheels, lamps, smoke and voices, the actor is the car.</summary>
public sealed partial class ReplayActor : Component
{
    const float ScrapeSeverity = 0.55f, LimiterShare = 0.95f, VoiceRefreshSeconds = 1f, LeavingSeconds = 1f;

    readonly List<AudioSource> runtimeVoices = [];
    ReplayCarRecording data;
    ReplayTrack track;
    ReplayTrack.Moment moment;
    float playbackSpeed = 1f, voiceRefreshTimer, appliedTime;
    WallRub rub;
    bool hasFrame;

    public ReplayFrame CurrentFrame => moment.Frame;

    /// <summary>Whether the car was in the race at this time.</summary>
    public bool IsThere => Node.Active;

    /// <summary>In seconds, like all times of the replay.</summary>
    float ArrivesAt => data.JoinsAt + Puppet.Interval(data.FrameInterval) * (data.GhostFrames.Count - 1);

    /// <summary>How far it has faded before it goes.</summary>
    public float Leaving01 { get; private set; }

    /// <summary>Whether it is there and not about to go. The last to arrive has only begun to as the film ends.</summary>
    public bool Stays => IsThere && Leaving01 < 0.01f;

    public string DisplayName => data.Name ?? Node.Name;

    /// <summary>After the car's own visuals, which would lift the wheels again.</summary>
    protected override int Order => HookOrder.Presentation + 2;

    /// <param name="discontinuity">The time has jumped: nothing of the moment before may trail after the car.</param>
    /// <param name="speed">Of the playback; 0 while it is paused.</param>
    public void Apply(float time, bool discontinuity, float speed)
    {
        if (!data.HasFrames) return;
        bool comes = !IsThere;
        Node.Active = time >= data.JoinsAt && time < data.LeavesAt;
        if (!IsThere) return;
        discontinuity |= comes;
        Leaving01 = Maths.InverseLerp(data.LeavesAt - LeavingSeconds, data.LeavesAt, time);
        (moment, hasFrame, playbackSpeed) = (track.At(time - data.JoinsAt), true, MathF.Max(speed, 0f));
        ReplayFrame frame = CurrentFrame;
        Node.SetPose(frame.Position, frame.Rotation);
        if (discontinuity) ForgetTheMomentBefore();

        bool shifting = frame.HasFlag(ReplayFrame.Shifting), braking = frame.HasFlag(ReplayFrame.BrakeLights);
        carVisuals?.SetReplayVisualState(braking, frame.SteerAngle, frame.DriftAngle, frame.SlipYawVelocity, moment.Acceleration, shifting);
        rearGlow?.SetReplayBrakePressure(frame.Brake);
        Nitro.Mirror(frame.Nitro, Time.Frame);
        if (rub.Begins(IsScraping, discontinuity ? 0f : time - appliedTime)) StrikeWall();
        appliedTime = time;

        foreach (Component effect in movingEffects) effect.Enabled = playbackSpeed > 0f;
        float limiter = frame.Rpm >= LimiterShare * RedlineRpm ? frame.LimiterPulse : 0f;
        engineAudio?.SetReplayState(frame.Rpm, RedlineRpm, frame.Throttle, frame.Gear, shifting, limiter, frame.Speed, Nitro.Pressure01);
        foreach (AudioSource voice in runtimeVoices) voice.Mute = playbackSpeed <= 0f;
    }

    /// <summary>Without a graphics card, all but the watched car are drawn one version coarser; their plates can be read all the same.</summary>
    public void ShowDetail(Camera lens, bool isWatched)
    {
        if (Node.Get<CarDetail>() is not { } detail) return;
        CarDetailLevel level = isWatched ? CarDetailLevel.Race : RivalDetail.LevelFor(detail, lens);
        if (Graphics.IsSoftware && !isWatched && level < CarDetailLevel.Far) level++;
        (detail.Level, detail.CoarsestLettered) = (level, CarDetailLevel.Middle);
    }

    protected override void OnLateFrame()
    {
        if (hasFrame) carVisuals?.ApplyReplayWheelGrounding(smoothDt: 0f);
        if ((voiceRefreshTimer -= Time.UnscaledFrame) <= 0f) RefreshRuntimeVoices();
    }

    protected override void OnDisable() => ClearRibbons();

    void ForgetTheMomentBefore()
    {
        carVisuals?.ResetReplayPresentation();
        foreach (ParticleSystem particles in Node.FindAllInChildren<ParticleSystem>()) particles.StopAndClear();
        Node.Get<TyreMarkController>()?.WipeMarks();
        ClearRibbons();
        exhaust?.BeginAnew();
        rub = default;
    }

    void ClearRibbons()
    {
        bodyLines?.Clear();
        lightTrails?.Clear();
    }

    void StrikeWall()
    {
        WallHit.Raise(WallContactSide, ScrapeSeverity);
        carVisuals?.ReplayImpact(WallContactSide, ScrapeSeverity);
        impactFeedback?.ReplayImpact(WallContactSide, ScrapeSeverity);
    }

    void RefreshRuntimeVoices()
    {
        voiceRefreshTimer = VoiceRefreshSeconds;
        runtimeVoices.Clear();
        Node.CollectInChildren(runtimeVoices);
    }
}
