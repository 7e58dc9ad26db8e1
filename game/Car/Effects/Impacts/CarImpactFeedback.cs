using Vantor.Vehicle;
using static Vantor.Engine.Maths;

namespace Vantor.Car.Effects;

/// <summary>Shows and sounds a car's strikes at walls: sparks, splinters, dust and a flash from the struck flank, then a trail of sparks.</summary>
public sealed partial class CarImpactFeedback : Component
{
    const float ScrapeLevel = 0.72f, DoubleFlashFrom = 0.72f;
    const int MostScrapeSparksInFrame = 6;

    /// <summary>Each for the weakest and the hardest strike.</summary>
    [Authored] public int sparkBurstMin = 42, sparkBurstMax = 130, debrisBurstMin = 8, debrisBurstMax = 26, dustBurstMin = 5, dustBurstMax = 16;

    /// <summary>Sparks a second along a wall.</summary>
    [Authored] public float scrapeSparkRate = 34f;

    CarController_V2 car;
    ITyreEffectSource replaySource;
    float scrapeSparkAccumulator;
    (float Side, float Severity)? pending;

    bool IsLive => replaySource == null;
    bool IsScraping => replaySource?.IsScraping ?? car.IsScraping;

    /// <summary>1 for a wall on the right, -1 for one on the left.</summary>
    float ScrapeSide => (replaySource?.WallContactSide ?? car.WallContactSide) is var side && side != 0f ? side : Sign(car.LateralOffset);

    protected override int Order => HookOrder.AfterCameras;

    /// <summary>For a car that is replayed: it shows every hit that it is told of.</summary>
    public void SetSource(ITyreEffectSource source) => replaySource = source;

    /// <param name="side">1 for a wall on the right, -1 for one on the left.</param>
    /// <param name="severity">From 0 to 1. The hardest strike of a frame is the one that shows.</param>
    public void OnImpact(float side, float severity)
    {
        if (pending?.Severity > severity) return;
        pending = (Sign(side), Clamp01(severity));
    }

    public void ReplayImpact(float side, float severity) => OnImpact(side, severity);

    protected override void OnCreate() => car = Node.Get<CarController_V2>()!;

    protected override void OnFirstFrame()
    {
        BuildVisuals();
        ReadSounds();
    }

    protected override void OnEnable()
    {
        car?.WallHit += OnImpact;
        car?.CarHit += OnCarHit;
    }

    protected override void OnDisable()
    {
        car?.WallHit -= OnImpact;
        car?.CarHit -= OnCarHit;
        pending = null;
        StopScrape();
    }

    protected override void OnLateFrame()
    {
        if (car == null) return;
        SoundScrape();
        if (pending is var (side, severity)) EmitImpact(side, severity);
        pending = null;
        if (IsLive && car.HasActiveCarContact)
        {
            // A wall that is struck beside another car is only heard.
            scrapeSparkAccumulator = 0f;
            StopAndClear();
            return;
        }
        ScrapeOn();
    }

    void EmitImpact(float side, float severity)
    {
        (Vector3 point, Vector3 inward, Vector3 back) = ContactFrame(car, side);
        PlayHit(point, severity);
        if (GroundFx.IsOffScreen(point, 3f)) return;

        float size = 0.38f + 0.62f * severity;
        EmitSparks(RoundToInt(Lerp(sparkBurstMin, sparkBurstMax, size)), point, inward, back, severity);
        EmitDebris(RoundToInt(Lerp(debrisBurstMin, debrisBurstMax, size)), point, inward, back, severity);
        EmitDust(RoundToInt(Lerp(dustBurstMin, dustBurstMax, size)), point, inward, back, severity);
        EmitFlash(severity > DoubleFlashFrom ? 2 : 1, point, severity);
    }

    void ScrapeOn()
    {
        if (!IsScraping || scrapeSparkRate <= 0f)
        {
            scrapeSparkAccumulator = 0f;
            return;
        }
        scrapeSparkAccumulator += Time.Frame * ScrapeLevel * scrapeSparkRate;
        int count = Math.Min((int)scrapeSparkAccumulator, MostScrapeSparksInFrame);
        if (count < 1) return;
        scrapeSparkAccumulator -= count;
        (Vector3 point, Vector3 inward, Vector3 back) = ContactFrame(car, ScrapeSide);
        EmitSparks(count, point, inward, back, ScrapeLevel);
    }

    /// <summary>The middle of the struck flank, the way from the wall to the road, and the way back along the wall.</summary>
    internal static (Vector3 Point, Vector3 Inward, Vector3 Back) ContactFrame(CarController_V2 car, float side)
    {
        float height = Clamp(car.RideHeight * 0.65f, 0.22f, 0.55f);
        Vector3 point = car.Node.PointToWorld(new(MathF.Max(car.BodyHalfWidth, 0.35f) * side, height, 0f));
        return (point, (-car.Node.Right * side).Flat.Normalized(), -car.Node.Forward.Flat.Normalized());
    }
}
