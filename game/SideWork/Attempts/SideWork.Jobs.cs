/*
 * Sets the clocks of one-way jobs and fills in their run configs. PostedSeconds measures the route
 * and PostedSecondsFor turns metres into seconds; BuildOneWayJob stretches the clock by the assist
 * tier, and RefreshJobAssist carries a rebuilt clock over to a config already in use.
 */
namespace Vantor.Story;

// One-way jobs and their clocks, which are set by the pace of the player's own first run.
public static partial class SideWork
{
    const float UsualSpeed = 22.222223f;    // m/s
    const float EasiestClock = 1.1f, HardestClock = 0.92f;
    const float ClockPerAssist = 0.05f;

    public static float AssistClockFactor(int assistTier) => 1 + ClockPerAssist * assistTier;

    public static float PostedSeconds(TrackDefinition track, string stageId, string finishStageId, int tier, float margin)
    {
        float route = RaceCycle.RouteMetres(track, stageId, finishStageId);
        return PostedSecondsFor(route > 0 ? route : RaceCycle.CourseMetres(track), tier, margin);
    }

    /// <summary>
    /// The pace has a floor of 1 m/s, and UsualSpeed stands in while there is no first run time or
    /// length. At that speed 4000 m takes 180 s, which with margin 1 becomes 198 s at difficulty 0
    /// and 166 s at difficulty 1.
    /// </summary>
    public static float PostedSecondsFor(float metres, int tier, float margin)
    {
        float firstRunMetres = RaceCycle.StageMetres(ContentRegistry.GetTrackById(MapCareerEvents.VuzezadId), "vuzezad-s1");
        float firstRunSeconds = StorySave.Data.firstRunBestSeconds;
        float speed = firstRunMetres > 0 && firstRunSeconds > 0 ? Math.Max(firstRunMetres / firstRunSeconds, 1) : UsualSpeed;
        return MathF.Round(metres / speed * Maths.Lerp(EasiestClock, HardestClock, RaceConfigFactory.TierDifficulty(tier)) * margin);
    }

    /// <summary>Before a job is tried again on the spot, gives its clock the slack that the last loss has earned.</summary>
    public static void RefreshJobAssist(RaceConfig config)
    {
        // The offer's loss count sets the new assist tier. If the offer has left the board,
        // BuildConfig gives null and the old clock stays.
        if (config is not { IsSideWork: true, JobClockSeconds: > 0 } || BuildConfig(MapCareerEvents.Find(config.SideOfferId)!) is not { } next) return;
        (config.JobClockSeconds, config.AssistTier) = (next.JobClockSeconds, next.AssistTier);
    }

    static RaceConfig? BuildOneWayJob(RaceConfig config, SideWorkOffer offer, int assist)
    {
        if (!SideJobCourses.ApplyOneWay(config, offer) || !JobCourseTable.TryResolve(config.JobCourseId, out var row)) return null;
        if (row is not { Track: { } track, CoursePrefab.Loaner: { } loaner }) return null;
        (config.Track, config.Subtitle, config.TrackStageId) = (track, track.DisplayName, offer.stageId);
        (config.ReverseDirection, config.LoanerCar) = (false, loaner);
        // Tier 0 leaves the clock alone; tier 2 makes 100 s into 110 s.
        config.JobClockSeconds *= AssistClockFactor(assist);
        return config;
    }
}
