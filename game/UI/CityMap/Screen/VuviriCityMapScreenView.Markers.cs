/*
 * Lays out the pass names and the locks at the road ends, and animates the banner and the breaking
 * lock of a reveal as well as the banner that closes the season. MakeTrackLabels has to run before
 * LayoutRouteMarkers, which indexes the arrays it makes and returns whether another pass is needed
 * to finish a fade. AnimateReveal and AnimateSeasonsEnd share newStageBannerGroup and its two
 * texts. The screen's Tick calls the season's one second, so its values win while seasonOverFor is
 * set. Reveal times come from the presenter, while the season banner keeps its own clock here.
 */
using Vantor.App;
using Vantor.Audio;
using Vantor.Story;
using Vantor.UI.Framework;
using Vantor.UI.Widgets;
using static Vantor.CityMap.VuviriCityMapPresenter;
using static Vantor.Localization.LocalizationService;

namespace Vantor.UI.CityMap;

// The passes' names and the locks at the road's ends; in a reveal, the lock that breaks and the banner.
public sealed partial class VuviriCityMapScreenView
{
    const float MarkerLift = 20f, NewLockSeconds = 0.4f, NameRoom = 12f, NameFadeSeconds = 0.15f, GarageRoom = 118f;
    /// <summary>
    /// Clearance from the pins at which a lock is at size 0 and at full size; 18 lies halfway and
    /// gives half size.
    /// </summary>
    const float LockCoveredAt = 14f, LockClearAt = 22f;    // a pin's tags reach out of its head

    [Authored] Template trackLabelTemplate;
    [Authored] Node trackLabelRoot;
    [Authored] OpacityGroup markerGroup, newStageBannerGroup;
    [Authored] UiRect[] boundaryMarkers = [];
    [Authored] Image unlockingLock;
    [Authored] ArcadeText newStageText;
    [Authored] Text newStageCaption;
    [Authored] Color lockBaseColor = Color.White;
    [Authored] float bannerInSeconds = 0.4f, bannerOutSeconds = 0.55f;    // as long as the reveal still lasts

    const string SeasonNoteId = "season_over", SeasonBannerSeen = "s1.completed_banner_seen";
    const float SeasonBannerSeconds = 5f;

    [Authored] Node seasonRays;

    Text[] trackLabels;
    (Vector3 Place, float Size)[] locks;
    /// <summary>
    /// Serial of the reveal whose title and sound have already been given, or -1 for none.
    /// </summary>
    int shownRevealSerial = -1;
    /// <summary>
    /// Seconds since the season banner began; null while it is not playing.
    /// </summary>
    float? seasonOverFor;
    /// <summary>
    /// Set by ShowSeasonOver and cleared once LeaveSeasonsNote has published the signal.
    /// </summary>
    bool seasonNoteDue;

    void MakeTrackLabels()
    {
        // Forgetting the serial lets a reveal that still runs set its title and play its sound
        // again on this showing.
        shownRevealSerial = -1;
        locks ??= new (Vector3, float)[boundaryMarkers.Length];
        // Made once and kept over later showings, or a second set of names would pile up under the
        // same root. The texts are read again each time.
        trackLabels ??= [.. Enumerable.Range(0, presenter.TrackCount).Select(_ => trackLabelTemplate.Instantiate<Text>(trackLabelRoot))];
        foreach (var (track, label) in trackLabels.Index()) label.Value = presenter.TrackName(track).ToUpperInvariant();
    }

    /// <returns>Whether a name is still fading.</returns>
    bool LayoutRouteMarkers(float floor, float dt)
    {
        markerGroup.Alpha = 1f - CardBlend;
        bool fades = false;
        for (int i = 0; i < boundaryMarkers.Length; i++)
        {
            // One that is wanted elsewhere shrinks where it stands first.
            var (place, size) = locks[i];
            // A lock takes a new place at once only if it is already there, has no size, or dt is
            // 0. Otherwise room below is 0, so a full-size lock shrinks for 0.15 s at its old
            // place, jumps on the next pass and then grows.
            bool wanted = presenter.TryBoundary(i, out Vector3 end), stands = wanted && (end == place || size == 0f || dt == 0f);
            if (stands) place = end;
            PlaceRouteMarker(boundaryMarkers[i], stands || size > 0f, place);
            KeepOffGarage(boundaryMarkers[i]);
            // A new lock waits for the road's trace to end: 0.2 s after TraceEnd, grown is 0.5.
            // Older locks count as fully grown.
            float grown = presenter.BoundaryIsNew(i) ? Maths.Clamp01((presenter.RevealSeconds - presenter.TraceEnd) / NewLockSeconds) : 1f;
            // Measured after KeepOffGarage, since that may have moved the marker.
            float apart = spacing.ClearanceOf(Rect.FromCenter(boundaryMarkers[i].LocalPosition, boundaryMarkers[i].Size));
            float room = stands ? Easing.OutBack(grown) * Maths.InverseLerp(LockCoveredAt, LockClearAt, apart) : 0f;
            size = dt > 0f ? Maths.MoveTowards(size, room, dt / NameFadeSeconds) : room;
            boundaryMarkers[i].Node.SetFlatScale(size);
            locks[i] = (place, size);
            // The second test matters in the pass where a moving lock reaches 0: size equals room
            // by then, but the new place has not been taken yet, so one more pass is needed.
            fades |= size != room || stands != wanted;
        }
        for (int track = 0; track < trackLabels.Length; track++)
        {
            Text name = trackLabels[track];
            PlaceRouteMarker(name.Rect, presenter.IsTrackOpen(track), presenter.TrackAt(track)!.labelAnchor);
            var words = Rect.FromCenter(name.Rect.LocalPosition, new Vector2(name.PreferredWidth, name.FontSize));
            float room = MathF.Min(words.XMin - labelRoot.Local.XMin, labelRoot.Local.XMax - words.XMax);
            // The least of the distances to both sides, to the floor and to the nearest pin
            // decides; above NameRoom the name fades in, otherwise out.
            room = MathF.Min(room, MathF.Min(words.YMin - floor, spacing.ClearanceOf(words)));
            float alpha = room > NameRoom ? 1f : 0f;
            name.Alpha = dt > 0f ? Maths.MoveTowards(name.Alpha, alpha, dt / NameFadeSeconds) : alpha;
            fades |= name.Alpha != alpha;
        }
        return fades;
    }

    void PlaceRouteMarker(UiRect marker, bool valid, Vector3 point)
    {
        // Project stands first because it fills local. The area is grown by the marker's width, so
        // a marker slides out over the edge before it is switched off. An inactive one keeps its
        // last position.
        marker.Node.Active = Project(point, out Vector2 local) && valid && labelRoot.Local.Grown(marker.Width).Contains(local);
        if (marker.Node.Active) marker.LocalPosition = local + Vector2.Up * MarkerLift;
    }

    // Its board and roof lie at the end of a road, under the pin.
    void KeepOffGarage(UiRect marker)
    {
        if (!garagePlace.Shown) return;
        Vector2 apart = marker.LocalPosition - garagePlace.Anchor;
        float room = GarageRoom * PinZoomScale;
        // Pushes the marker straight outwards to the rim of the circle. At a PinZoomScale of 1,
        // one that stands 30 to the right of the anchor ends up 118 to the right; one exactly on
        // the anchor has no direction and goes left.
        if (apart.Length() < room) marker.LocalPosition = garagePlace.Anchor + apart.NormalizedOr(Vector2.Left) * room;
    }

    void AnimateReveal()
    {
        float t = presenter.RevealSeconds;
        float landed = presenter.IsRevealing ? Maths.Clamp01((t - presenter.BannerStart) / bannerInSeconds) : 0f;
        // The serial makes this run once per reveal, on the first frame in which the banner has
        // begun to land.
        if (landed > 0f && presenter.RevealSerial != shownRevealSerial)
        {
            (shownRevealSerial, newStageText.Text) = (presenter.RevealSerial, presenter.RevealTitle);
            newStageCaption.Value = presenter.RevealIsMountain ? MapTexts.NewPass : MapTexts.NewStage;
            UIAudio.Play(UICue.RewardReveal);
        }
        // Doubling landed makes the banner opaque halfway through its landing, after 0.2 s with
        // the default 0.4.
        float alpha = (1f - Maths.Clamp01((t - presenter.BannerOutStart) / bannerOutSeconds)) * Maths.Clamp01(2f * landed);
        // It also fades for whoever skips the reveal.
        newStageBannerGroup.Alpha = MathF.Max(alpha, newStageBannerGroup.Alpha - Time.UnscaledFrame / NameFadeSeconds);
        newStageBannerGroup.Node.Active = newStageBannerGroup.Alpha > 0f;
        // Shrinks from 2.2 to 1 as it lands. Without a landing the scale stays as it was, so a
        // skipped banner fades at the size it had.
        if (landed > 0f) newStageBannerGroup.Node.SetFlatScale(2.2f - 1.2f * Easing.OutBack(landed));
        AnimateLocks(t);
    }

    /// <summary>The last star of the story has landed: nothing opens any more, so the season itself is named.</summary>
    void CelebrateSeason()
    {
        seasonOverFor = 0f;
        // Recorded as the banner starts, not when it ends: if the game is closed midway, the next
        // visit goes straight to the note.
        EarlyCareerReceipts.RecordReceipt(SeasonBannerSeen);
        newStageText.Text = Get(LocKey.UiPrologueSeasonCompleted, "COMPLETED");
        newStageCaption.Value = Get(LocKey.UiPrologueSeasonTitle, "SEASON 1");
        UIAudio.Play(UICue.LevelUp);
    }

    void AnimateSeasonsEnd(float dt)
    {
        seasonRays.Active = seasonOverFor != null;
        if (seasonOverFor == null)
        {
            LeaveSeasonsNote();
            return;
        }
        seasonOverFor += dt;
        float t = seasonOverFor.Value, landed = Maths.Clamp01(t / bannerInSeconds);
        // Full until 5 s, then falling to 0 over bannerOutSeconds, so the default banner is gone
        // after 5.55 s.
        float left = 1f - Maths.Clamp01((t - SeasonBannerSeconds) / bannerOutSeconds);
        newStageBannerGroup.Alpha = left * Maths.Clamp01(2f * landed) * (1f - CardBlend);
        newStageBannerGroup.Node.Active = newStageBannerGroup.Alpha > 0f;
        newStageBannerGroup.Node.SetFlatScale(2.2f - 1.2f * Easing.OutBack(landed));
        // From the next frame on, LeaveSeasonsNote is asked again, and it now finds the receipt.
        if (left <= 0f) seasonOverFor = null;
    }

    /// <summary>What a player can go on with, once the banner has gone. It also comes to whoever closed the game before the map.</summary>
    void LeaveSeasonsNote()
    {
        // Each of these only postpones the note: seasonNoteDue stays set and the test is repeated
        // every frame.
        if (!seasonNoteDue || eventBanner.Node.Active || !IsCalm || !InPlainSight) return;
        if (StoryStates.DialoguePlaying || StoryStates.CutsceneActive) return;
        // With neither the receipt nor the finished note, the banner comes first. The note stays
        // due and follows when the banner has ended.
        if (!EarlyCareerReceipts.HasReceipt(SeasonBannerSeen) && !ContextualTutorialService.IsCompleted(SeasonNoteId))
        {
            CelebrateSeason();
            return;
        }
        seasonNoteDue = false;
        TutorialEventBus.Publish(TutorialSignals.SeasonCompleted);
    }

    void AnimateLocks(float t)
    {
        PlaceRouteMarker(unlockingLock.Rect, presenter.TryLockFrom(out Vector3 point) && t < LockBreakEnd, point);
        if (!unlockingLock.Node.Active) return;
        // Two phases in a row: the lock brightens until LockBreakStart, then breaks until
        // LockBreakEnd.
        float broken = Maths.InverseLerp(LockBreakStart, LockBreakEnd, t), bright = Maths.SmoothRamp(LockBrightenStart, LockBreakStart, t);
        unlockingLock.Tint = Color.Lerp(lockBaseColor, Color.White, bright).WithAlpha(0.7f * (1f - Maths.SmoothStep(broken)));
        // Swells to 1.12 while brightening, then bursts to 3.4 as its alpha falls from 0.7 to 0.
        unlockingLock.Node.SetFlatScale((1f + 0.12f * bright * (1f - broken)) * (1f + 2.4f * Easing.OutCubic(broken)));
    }
}
