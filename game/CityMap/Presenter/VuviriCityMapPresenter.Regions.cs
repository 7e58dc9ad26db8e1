/*
 * Derives from the career which stages and tracks are open, shown and drawn, and from those the
 * focused region and its loose ends. RefreshOpenState reads the career and passes on to
 * RefreshShown, which can also run alone when only the reveal group has changed. Focus rebuilds
 * the region through BuildRegion, which calls FindBoundaries, and then limits the camera. Both
 * rely on Drawn, so the refresh must come first.
 */
using Vantor.Story;

namespace Vantor.CityMap;

// Which roads the career has opened, where they end, and how far the camera may go.
public sealed partial class VuviriCityMapPresenter
{
    readonly List<Boundary> boundaries = [];
    VuviriStageBake[] region = [];

    /// <summary>The box round every open road.</summary>
    public Bounds AccessibleBounds { get; private set; }

    /// <summary>A loose end of the focused mountain's road, where a lock stands.</summary>
    public bool TryBoundary(int index, out Vector3 point)
    {
        point = index < boundaries.Count ? boundaries[index].Point : default;
        return index < boundaries.Count;
    }

    void RefreshOpenState()
    {
        foreach (MapStage stage in stages)
        {
            // A stage without a region opens with its track and counts as seen, so it never waits
            // for a reveal.
            bool inCareer = !string.IsNullOrEmpty(stage.Region);
            stage.Open = inCareer ? MapCareerEvents.RegionOpen(stage.Region) : MapCareerEvents.TrackOpen(stage.Track.Bake.trackId);
            stage.Seen = !inCareer || MapCareerEvents.RegionSeen(stage.Region);
        }
        RefreshShown();
    }

    void RefreshShown()
    {
        InvalidateAnchors();
        // An open but unseen stage stays hidden until its group is being revealed.
        foreach (MapStage stage in stages) stage.Shown = stage.Open && (stage.Seen || stage.InGroup);
        // A loop of its own, so that Shown is settled for each stage before IsHiddenBy compares
        // them.
        foreach (MapStage stage in stages) stage.Drawn = stage.Shown && !stage.ContainedBy.Exists(stage.IsHiddenBy);
        foreach (MapTrack track in tracks)
        {
            track.Open = track == Home || track.Stages.Any(stage => stage.Shown);
            // The length check is needed because All is true for an empty array.
            track.FullyShown = track.Stages.Length > 0 && track.Stages.All(stage => stage.Shown);
            track.Centre = (DrawnOf(track.Stages) is [_, ..] drawn ? BoundsOf(drawn) : track.Bake.bounds).Center;
        }
        // After the loop above, which would otherwise overwrite Open.
        foreach (MapEventDefinition early in MapCareerEvents.All.Where(MapCareerEvents.ShownEarly).Where(MapCareerEvents.Visible))
            TrackNamed(MapPins.TrackIdOf(early))?.Open = true;
    }

    void SetFocusedTrack(MapTrack track)
    {
        if (track == focused) return;
        crossing = true;
        Focus(track);
    }

    void Focus(MapTrack track)
    {
        // Must run before FitRegion, which reads the region that this sets.
        VuviriStageBake[] openRegion = BuildRegion(track);
        Vector3? garage = Home is { Open: true } && TryLocation(GarageLocationId, out var place) ? place.anchor : null;
        cameraRig.SetRegionLimit(openRegion, FitRegion().Size, garage);
    }

    /// <summary>Makes the mountain the focused one, and answers the stages that the camera may roam over.</summary>
    VuviriStageBake[] BuildRegion(MapTrack track)
    {
        (focused, lastTrackId) = (track, track.Bake.trackId);
        // With nothing drawn, the track's full set of stages stands in, so that the camera still
        // has something to fit.
        region = DrawnOf(track.Stages) is [_, ..] drawn ? drawn : [.. track.Stages.Select(stage => stage.Bake)];
        // The union matters when the focused track has nothing drawn: its region would otherwise
        // be missing from the camera's range.
        VuviriStageBake[] openRegion = [.. DrawnOf(stages).Union(region)];
        AccessibleBounds = BoundsOf(openRegion);
        FindBoundaries();
        return openRegion;
    }

    void FindBoundaries()
    {
        boundaries.Clear();
        // The outward direction needs a second point beside each end.
        foreach (MapStage stage in focused.Stages.Where(stage => stage is { Drawn: true, Line.Length: >= 2 }))
        {
            void AddIfLoose(List<MapStage> joins, Vector3 end, Vector3 before)
            {
                // An end is loose when no stage joined to it is drawn; a join to a hidden road
                // still counts as loose.
                if (!joins.Exists(other => other.Drawn)) boundaries.Add(new Boundary(end, (end - before).Flat.Normalized(), stage));
            }
            AddIfLoose(stage.StartJoins, stage.Line[0], stage.Line[1]);
            AddIfLoose(stage.EndJoins, stage.Line[^1], stage.Line[^2]);
        }
    }

    (Vector3 Focus, float Size) FitRegion() => cameraRig.Fit(region, TrackFitMargin);

    static VuviriStageBake[] DrawnOf(MapStage[] some) => [.. some.Where(stage => stage.Drawn).Select(stage => stage.Bake)];

    static Bounds BoundsOf(IEnumerable<VuviriStageBake> some) =>
        Bounds.Around([.. some.SelectMany(stage => new[] { stage.bounds.Min, stage.bounds.Max })]);

    readonly record struct Boundary(Vector3 Point, Vector3 Outward, MapStage Owner);
}
