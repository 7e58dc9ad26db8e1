using Vantor.CityMap;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Rewards;
using Vantor.UI.Widgets;
using static Vantor.UI.CityMap.PinClearShow;

namespace Vantor.UI.CityMap;

// Back from a win: the pin's star flies to the counter, the pin pops, locks open, new roads follow, and the next pin lights up.
public sealed partial class VuviriCityMapScreenView
{
    const float EaseToNextSeconds = 0.8f;

    [Authored] Graphic clearRing;

    PinClearShow beat;

    public bool BeatActive => beat != null;

    /// <summary>Whoever hurries it taps on for a moment, and means nothing that lies under the finger.</summary>
    bool BeatBlocking => beat is { Seconds: < BeatInputLive } or { Speed: > 1f };

    /// <summary>The stars that locks and rows count with: new ones only once they have landed.</summary>
    int StarsCounted => beat?.StarsCounted ?? CareerStars.Total;

    bool SkipBeat()
    {
        if (!BeatBlocking) return false;
        beat.Speed = BeatFastSpeed;
        presenter.SkipReveal();
        return true;
    }

    void BeginBeatIfPending()
    {
        if (!MapPinClearBeat.Take(out int pin, out bool leaves, out int before, out int after)) return;
        if (!presenter.SnapToEvent(pin))
        {
            ReleaseReveals(played: false);
            return;
        }
        beat = new PinClearShow(pin, leaves, before, Math.Max(before, after));
        framedStoryId = MapPins.IdOf(MapPins.NextStoryPin);
    }

    /// <summary>What a won event had to tell when the game was closed, or its road left.</summary>
    void HearTheRest()
    {
        if (ClosingScenes.AreDue && InPlainSight && !StoryStates.DialoguePlaying && !StoryStates.CutsceneActive)
            ClosingScenes.PlayOn(static prize => RewardPopup.Show(prize));
    }

    void TickBeat(float dt)
    {
        if (beat == null || presenter.IsRevealing || ShowsWait) return;
        float before = MathF.Max(0f, beat.Seconds);
        beat.Seconds = MathF.Min(before + beat.Speed * dt, BeatEnd);
        bool refresh = PlayMoments(before);
        refresh |= LeadToNextPin();
        if (refresh) Refresh();
        AnimateBeat();

        // Where the garage calls, no pin lights up: the map would stand still until the end.
        float end = HandoffRequired ? BeatGlowStart : BeatEnd;
        if (beat.Seconds >= end && !presenter.IsRevealing) EndBeat(played: true);
    }

    /// <summary>Does what falls due in this frame, and answers whether the pins' looks change with it.</summary>
    bool PlayMoments(float before)
    {
        float now = beat.Seconds;
        bool Due(float moment) => before < moment && now >= moment;
        if (Due(BeatFlashStart) && beat.GainsStars) MapBeatCues.StarCharge();
        if (Due(BeatLift) && labels[beat.Pin] is { } cleared) starCounter.Lift(cleared.StarPlace);
        if (Due(BeatLand) && beat.GainsStars) MapBeatCues.StarLand();
        if (Due(BeatPop)) MapBeatCues.PinClear();
        if (Due(BeatLockTick) && GateOpened()) MapBeatCues.GateOpen();
        if (Due(BeatRelease)) ReleaseReveals(played: false);
        if (Due(BeatRelease) && beat.EndsSeason) CelebrateSeason();
        return Due(BeatFlashStart) || Due(BeatLift + MarksFadeSeconds) || Due(BeatFlashEnd)
            || Due(BeatPop + BeatPopSeconds) || Due(BeatLockTick) || Due(BeatLockTick + LocksFadeSeconds);
    }

    bool GateOpened() => Enumerable.Range(0, MapPins.FirstSidePin).Select(MapPins.StarsRequired).Any(beat.Opens);

    bool LeadToNextPin()
    {
        if (beat.Seconds < BeatRelease || presenter.IsRevealing || beat.GlowLit) return false;
        if (!beat.Eased)
        {
            (beat.Eased, beat.NextPin) = (true, HandoffRequired ? -1 : MapPins.NextStoryPin);
            if (MapPins.EventVisible(beat.NextPin) && presenter.EaseToEvent(beat.NextPin, EaseToNextSeconds))
                framedStoryId = MapPins.IdOf(beat.NextPin);
            // Where nothing leads on, the whole mountain comes into view with all that is left to do there.
            else if (beat.NextPin < 0 && !HandoffRequired) presenter.ResetCamera();
        }
        beat.GlowLit = beat.Seconds >= BeatGlowStart;
        if (!beat.GlowLit || beat.NextPin < 0) return false;
        MapBeatCues.NextPinUnlock();
        presenter.BeginRoadHint(beat.NextPin, nextColor);
        return true;
    }

    void AnimateBeat()
    {
        starCounter.Fly(beat.FlightShare);
        starCounter.RefreshStarTotal(beat.StarsShown);
        starCounter.ApplyStarPunch(beat.Punch);
        for (int pin = 0; pin < labels.Length; pin++)
        {
            if (labels[pin] is not { } label) continue;
            label.LockChip.SetFlatScale(beat.LockScale);
            label.NextGlow.Alpha = beat.FlashAlpha;
            if (pin == beat.Pin) label.Marks.Alpha = beat.MarksAlpha;
            if (beat.Opens(MapPins.StarsRequired(pin))) label.Locks.Alpha = beat.LocksAlpha;
            if (beat.GlowFor(pin)) label.NextGlow.Node.SetFlatScale(beat.Flashes ? beat.FlashScale : beat.GlowScale);
        }
        float spread = beat.Ramp(BeatPop, BeatRingSeconds), width = 0.35f + 0.9f * Easing.OutQuad(spread);
        clearRing.Node.Active = spread is > 0f and < 1f && places[beat.Pin] != null;
        if (!clearRing.Node.Active) return;
        clearRing.Rect.LocalPosition = places[beat.Pin].Position + places[beat.Pin].Offset;
        (clearRing.Node.LocalScale, clearRing.Alpha) = (new Vector3(width, 0.45f * width, 1f), 0.75f * (1f - spread));
    }

    void EndBeat(bool played)
    {
        if (beat == null) return;
        beat.Seconds = BeatEnd;
        AnimateBeat();
        beat = null!;
        presenter.EndRoadHint();
        ReleaseReveals(played);
        if (played) Refresh();
    }

    void ReleaseReveals(bool played)
    {
        MapPinClearBeat.Finish(played);
        presenter.ReleaseHeldReveals();
    }
}
