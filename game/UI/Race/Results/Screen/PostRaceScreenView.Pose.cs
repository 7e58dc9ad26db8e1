/*
 * Places, fades and scales the pieces of the results for one moment of the reveal. Pose hands the
 * time to a helper for each group, and most of them turn it into a share with Ramp, ease it and
 * write it to the widget. The exceptions to pure placing are the spotlight and the level ring,
 * which are started here once, guarded by lightStruck and ringStarted. The star and the bonus take
 * their times from the ring, so the order of the helpers matters.
 */
using Vantor.UI.Widgets;
using static Vantor.UI.Race.RevealTimes;

namespace Vantor.UI.Race;

// Where everything stands at a moment of the reveal. It follows from the time alone, so skipping is only a later time.
public sealed partial class PostRaceScreenView
{
    const float FlickersPerSecond = 33f, FlickerAlpha = 0.35f, StarSwell = 1.3f, StarTwist = -30f;

    void Pose(float t)
    {
        scrim.Alpha = verdictBand.Alpha = Arrived(t, 0f, ScrimSeconds);
        // The flag keeps the light from being struck again on later poses. ShowFinished sets it
        // beforehand and completes the light itself.
        if (t >= LightAt && !lightStruck)
        {
            lightStruck = true;
            stage.Spotlight?.SwitchOn();
        }
        stage.TagsAlpha = Ramp(t, TagsAt, TagsSeconds);
        PoseVerdict(t);
        PoseFigures(t);
        RaiseDock(t);
        Rise(publishRow, Ramp(t, DockAt, DockSeconds), DockRise);
        Pop(linksRow, Ramp(t, ReplayAt, ReplaySeconds), fromScale: 0.5f);
        Rise(rewardsRow, Ramp(t, PanelAt, PanelSeconds), PanelRise);
        PoseCoins(t);
        // Comes before the star and the bonus, because it may start the ring and so make their
        // start times finite within the same pose.
        if (winnings.LevelShown) PoseLevel(t);
        if (winnings.StarShown) PoseStar(t);
        if (winnings.AdShown) PoseBonus(t);
    }

    /// <summary>For what whoever has waited for the other player has seen all the while.</summary>
    float Arrived(float t, float at, float seconds) => waited ? 1f : Ramp(t, at, seconds);

    /// <summary>The ways on. For whoever has hurried the finish on they come as soon as they can be pressed.</summary>
    void RaiseDock(float t) =>
        Rise(actionsRow, MathF.Min(Arrived(t, DockAt, DockSeconds), Ramp(Time.UnscaledNow, readFrom - DockSeconds, DockSeconds)), DockRise);

    void PoseVerdict(float t)
    {
        Pop(verdictGroup, Ramp(t, VerdictAt, VerdictSeconds), fromScale: 1.25f);
        bool flickers = result.Tone == VerdictTone.Win && t is >= VerdictAt and < VerdictAt + FlickerSeconds;
        // The 0.15 seconds hold five slots of about 0.03, and slots 1 and 3 are dimmed, which
        // makes two blinks. Multiplying works because Pop has just written a fresh alpha.
        if (flickers && Maths.FloorToInt((t - VerdictAt) * FlickersPerSecond) % 2 == 1) verdictGroup.Alpha *= FlickerAlpha;
    }

    void PoseFigures(float t)
    {
        float landed = Arrived(t, PlateAt, PlateSeconds);
        // Fully opaque after a third of the landing, while the scale is still coming down from
        // 1.15.
        resultRow.Alpha = MathF.Min(1f, 3f * landed);
        resultRow.Node.SetFlatScale(Maths.Lerp(PlatePunch, 1f, Easing.OutCubic(landed)));
        if (result.Hero == HeroKind.Count) heroCount.Write(result.HeroNumber * Easing.OutQuart(Ramp(t, HeroCountAt, HeroCountSeconds)));

        float slid = Ramp(t, DeltaAt, DeltaSlideSeconds);
        deltaGroup.Alpha = Easing.OutCubic(slid);
        PlaceFromHome(deltaGroup, DeltaSlide * (1f - Easing.OutCubic(slid)), 0f);
        worstCornerGroup.Alpha = battleRowsGroup.Alpha = slid;
    }

    void PoseCoins(float t)
    {
        float risen = Easing.OutCubic(Ramp(t, CoinAt, CoinSlideSeconds)), drop = (1f - risen) * CoinRise;
        UiRect workshop = workshopTile.Node.Rect();
        silverTile.Alpha = workshopTile.Alpha = risen;
        silverTile.Node.Rect().Position = new Vector2(silverX, SilverY - drop);
        workshop.Position = workshop.Position.WithY(TileTallY - drop);
        // During a recount TickRecount writes the figure and the tile's scale, and the pose would
        // overwrite both.
        if (recounting) return;

        silverCount.Write(winnings.SilverEarned * Easing.OutQuart(Ramp(t, CountAt, CountEnd - CountAt)));
        PunchSilverTile(Ramp(t, CountEnd, PunchSeconds));
    }

    /// <summary>
    /// Half a sine wave: scale 1 at either end and 1.08 at a share of one half.
    /// </summary>
    void PunchSilverTile(float share) => silverTile.Node.SetFlatScale(Maths.Lerp(1f, TilePunch, MathF.Sin(Maths.Pi * share)));

    void PoseLevel(float t)
    {
        levelTile.Alpha = Easing.OutCubic(Ramp(t, LevelAt, TileFadeSeconds));
        if (t >= XpAt && !ringStarted) StartRing();
        float counted = Ramp(t, XpAt, XpPopSeconds);
        xpLabel.Alpha = MathF.Min(1f, 2f * counted);
        xpLabel.Node.SetFlatScale(Maths.LerpUnclamped(0.6f, 1f, BackOut(counted)));
        // chipAt holds a time for this run only once the ring has started, hence the zero before
        // that.
        Pop(levelUpChip, ringStarted ? Ramp(t, chipAt, XpPopSeconds) : 0f, fromScale: 0.6f);
    }

    void PoseStar(float t)
    {
        float stamped = Ramp(t, StarStart, StarSeconds);
        // Grows from 0 to 1.3 in the first half and shrinks to 1 in the second. Both branches give
        // 1.3 at the middle, so there is no jump.
        float scale = stamped < 0.5f
            ? StarSwell * Easing.OutCubic(2f * stamped)
            : Maths.Lerp(StarSwell, 1f, Easing.InOutCubic(2f * stamped - 1f));
        starTile.Alpha = Easing.OutCubic(Ramp(t, StarTileAt, TileFadeSeconds));
        starSocket.Node.SetFlatScale(scale);
        starLabel.Node.SetFlatScale(scale);
        starSocket.Node.LocalRotation = Turn.AboutForward(StarTwist * (1f - Easing.OutCubic(stamped)));
        Pop(gateChip, Ramp(t, GateStart, GatePopSeconds), fromScale: 1.3f);
    }

    void PoseBonus(float t)
    {
        adGroup.Alpha = Easing.OutCubic(Ramp(t, AdStart, AdSeconds));
        adChip.Position = new Vector2(silverX, AdChipY - (1f - adGroup.Alpha) * AdRise);
        adChip.Node.SetFlatScale(adBaseScale);
        // Stays at -1 or just above until the chip has arrived, then passes from 0 to 1 in 0.6
        // seconds. While the ring's end is unknown the sum is minus infinity, and the floor
        // catches it.
        adShine.SetProgress(MathF.Max(-1f, (t - AdStart - AdSeconds) / AdShineSeconds));
    }

    /// <summary>
    /// Starts distance below home and ends exactly on it. With a distance of 60, a share of 0.5
    /// eases to 0.875 and leaves the group 7.5 units short.
    /// </summary>
    void Rise(OpacityGroup group, float share, float distance)
    {
        group.Alpha = Easing.OutCubic(share);
        PlaceFromHome(group, 0f, (group.Alpha - 1f) * distance);
    }

    /// <summary>
    /// Opaque at half the share, so the overshoot near the end is seen in full. A fromScale below
    /// one swells past full size, and one above it dips under.
    /// </summary>
    static void Pop(OpacityGroup group, float share, float fromScale)
    {
        group.Alpha = MathF.Min(1f, 2f * share);
        group.Node.SetFlatScale(Maths.LerpUnclamped(fromScale, 1f, BackOut(share)));
    }
}
