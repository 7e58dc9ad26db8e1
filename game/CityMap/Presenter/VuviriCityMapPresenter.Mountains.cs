/*
 * Moves the focus between mountains. A tap is resolved by TryPickMountain to an index for
 * FocusMountain, and EndGesture sends a strong enough swipe there as well. That way goes through
 * SetFocusedTrack, which marks a crossing, and then flies the camera. FollowPannedTrack instead
 * calls Focus directly, because the hand has already brought the camera there.
 */
namespace Vantor.CityMap;

// Going from one mountain to another: by a tap, a pan or a swipe past the edge.
public sealed partial class VuviriCityMapPresenter
{
    const float SwipeOverflow = 0.22f, SwipeCosine = 0.5f, PanSwitchShare = 0.7f, LabelReach = 0.07f, Arrived = 0.1f;

    bool crossing;

    /// <summary>The camera flies to another mountain. A hand that drags the map there is no flight.</summary>
    public bool IsCrossing => crossing || IsRevealing;

    bool IsBrowsing => CanMove && focused != null && selected == null && FocusedLocationId == null;

    public bool FocusMountain(int index)
    {
        if (!CanMove || tracks.ElementAtOrDefault(index) is not { Open: true } track) return false;
        DropSelection();
        // Read before SetFocusedTrack changes the focus, or each flight would take
        // TrackFlySeconds. FitRegion in turn must come after it, since it fits the new region.
        float seconds = track == focused ? TrackFlySeconds : MountainFlySeconds;
        SetFocusedTrack(track);
        ApplyVisuals();
        FlyTo(FitRegion(), seconds);
        SelectionChanged.Raise();
        return true;
    }

    /// <summary>The other mountain whose name or road lies under a tap.</summary>
    public bool TryPickMountain(Vector2 screen, out int index)
    {
        var (picked, best) = (-1, float.MaxValue);
        // At a height of 1920 pixels the reach is 56; at 1000 it would be 29, so the minimum of 34
        // applies.
        float height = cameraRig.Camera.PixelRect.Height, roadReach = MathF.Max(34f, height * 56f / 1920f);
        void Offer(MapTrack track, Vector3 from, Vector3 to, float reach)
        {
            Vector3 a = WorldToScreen(from), b = WorldToScreen(to);
            Vector2 along = (b - a).XY;
            // The small divisor lets a label, given as a segment with equal ends, act as a point:
            // the share is 0 instead of a division by zero.
            float share = Maths.Clamp01(Vector2.Dot(screen - a.XY, along) / MathF.Max(along.LengthSquared(), 1e-6f));
            float distance = Vector2.Distance(screen, a.XY + along * share);
            if (b.Z > 0f && distance < reach && distance < best) (picked, best) = (track.Index, distance);
        }
        foreach (MapTrack track in tracks.Where(track => CanMove && track.Open && track != focused))
        {
            Offer(track, track.Bake.labelAnchor, track.Bake.labelAnchor, LabelReach * height);
            foreach (MapStage stage in track.Stages.Where(stage => stage.Drawn))
                for (int i = 1; i < stage.Line.Length; i++) Offer(track, stage.Line[i - 1], stage.Line[i], roadReach);
        }
        index = picked;
        return picked >= 0;
    }

    public void EndGesture()
    {
        // The release comes first in the condition, so the rig is let go even when the map is not
        // being browsed.
        if (!cameraRig.ReleaseWithOverflow(out Vector3 overflow) || !IsBrowsing || overflow.Length() < SwipeOverflow * cameraRig.Size)
            return;
        float Agreement(MapTrack track) => Vector3.Dot(overflow.Normalized(), (track.Centre - cameraRig.Focus).Flat.Normalized());
        MapTrack? towards = tracks.Where(track => track.Open && track != focused).MaxBy(Agreement);
        // A cosine above 0.5 means that the swipe points less than 60 degrees away from the
        // mountain.
        if (towards != null && Agreement(towards) > SwipeCosine) FocusMountain(towards.Index);
    }

    void FollowPannedTrack()
    {
        if (!IsBrowsing) return;
        float DistanceTo(MapTrack track) => Vector2.Distance(track.Centre.XZ, cameraRig.TargetFocus.XZ);
        // The focused track has a head start, so the focus does not flicker midway: at 100 from
        // its centre, another must be nearer than 70.
        var (nearest, best) = (focused, PanSwitchShare * DistanceTo(focused));
        foreach (MapTrack track in tracks)
            if (track.Open && DistanceTo(track) < best) (nearest, best) = (track, DistanceTo(track));
        if (nearest == focused) return;
        Focus(nearest);
        ApplyVisuals();
        SelectionChanged.Raise();
    }
}
