/*
 * Brings the car to be chased on to the road ahead of the player and takes it off again.
 * BuildRival makes it early and leaves it inactive; SpawnRival later looks for a place the camera
 * does not see, and TrySpawnRival wakes the car there and enters it in the race. If no hidden
 * place is found, it fades in at the far end of the range instead. DespawnRival undoes all of this
 * and resets the state of the chase.
 */
using Vantor.AI;
using Vantor.Car.Look;
using Vantor.Race;

namespace Vantor.Story;

// How the rival comes on to the road unseen, and leaves it.
public sealed partial class DrivingTutorialDirector
{
    const string RivalName = "CAR AHEAD";
    const float RivalTier = 0.4f, ChaseSpawnViewportMargin = 0.1f, RivalFadeInSeconds = 0.7f, RivalFadeOutSeconds = 0.5f;
    const int SpawnCandidates = 8;

    /// <summary>The nearest and the farthest place for it, in metres.</summary>
    [Authored] Vector2 chaseSpawnAhead = new(90f, 150f);

    BotDriver rival;
    Entrant? rivalEntrant;

    bool RivalAlive => rival.IsAlive() && rival.Car.IsAlive() && car.IsAlive();

    /// <summary>
    /// The race's own rival is used only if it has both driver and car. Otherwise the first
    /// registered driver with a preferred car is taken, and both results are null if there is none.
    /// </summary>
    static (BotDriverDefinition? Driver, CarDefinition? Car) ResolveRival()
    {
        if (StoryRaceContext.Active?.TutorialRival is { Driver: not null, Car: not null } authored) return (authored.Driver, authored.Car);
        var driver = Array.Find(ContentRegistry.BotDrivers, candidate => candidate.PreferredCar != null);
        return (driver, driver?.PreferredCar);
    }

    /// <summary>
    /// A point behind the camera is out of view, and so is any point when there is no camera. The
    /// margin makes a point just off the edge of the screen count as seen.
    /// </summary>
    static bool IsInView(Camera? camera, Vector3 point) => camera?.WorldToViewport(point) is { Z: > 0f } seen
        && new Rect(Vector2.Zero, Vector2.One).Grown(ChaseSpawnViewportMargin).Contains(seen.XY);

    void SpawnRival()
    {
        if (TryChooseRivalSpawn(out float hidden)) TrySpawnRival(hidden);
        else if (TrySpawnRival(road.AdvanceRaceDistance(car.RoadDistance, chaseSpawnAhead.Y))) StartRoutine(FadeRival(1f, 0f, RivalFadeInSeconds));
    }

    bool TryChooseRivalSpawn(out float distance)
    {
        // With less road left than the chase needs, no candidate is tried and the caller falls
        // back to the fade.
        for (int i = 0; i < SpawnCandidates && RoadLeft >= course.chaseMinRoad; i++)
        {
            // Tries the farthest place first and comes nearer in even steps: 150 m, about 141 m,
            // and so on down to 90 m.
            distance = road.AdvanceRaceDistance(car.RoadDistance, Maths.Lerp(chaseSpawnAhead.Y, chaseSpawnAhead.X, i / (SpawnCandidates - 1f)));
            if (road.GetPointAtDistance(distance, out Vector3 point, out _, out _) && !IsInView(Camera.Main, point)) return true;
        }
        distance = 0f;
        return false;
    }

    /// <summary>Called under the cover, since a car takes far longer than a frame. It waits out of sight.</summary>
    void BuildRival()
    {
        var (driver, model) = ResolveRival();
        var difficulty = RaceDifficultyProfile.ForTier(RivalTier, RaceScriptShape.None);
        rival = (driver == null ? null : RaceSession.Instance?.SpawnBot(driver, model, car.RoadDistance, difficulty))!;
        // Without a driver or a race session the rival stays null, which TrySpawnRival reports.
        if (rival == null) return;
        // Worked out when first asked for, which would be as it sets off.
        _ = rival.Car.AdaptiveTrackSpeedProfile;
        rival.Node.Active = false;
    }

    bool TrySpawnRival(float distance)
    {
        // Builds a new one if the car made under the cover is gone.
        if (!rival.IsAlive()) BuildRival();
        if (rival == null)
        {
            Log.Warning("[DrivingTutorial] No valid rival driver/car in tutorial content.");
            return false;
        }
        rival.Node.Active = true;
        // It starts at the player's own speed and is capped to it below, so it neither shoots away
        // nor drops back at once.
        rival.Car.TeleportToDistance(distance, car.ActualSpeed);
        rival.SetPaceScriptEnabled(false);
        rival.SetRaceActive(true);
        rival.SetRendezvousSpeedCap(car.ActualSpeed, ChaseCapResponse);
        rivalEntrant = RaceSession.Instance.RegisterDynamicEntrant(rival.Car, rival, RivalName);
        return true;
    }

    IEnumerator FadeRival(float from, float to, float seconds)
    {
        var look = new CarDissolve(rival.Car.Node);
        // Runs on unscaled time, so slowing the race does not stretch the fade. A level of 0 shows
        // the car whole and 1 hides it.
        for (float t = 0f; t < seconds && RivalAlive; t += Time.UnscaledFrame)
        {
            // Keeps the passed rival steered while this routine waits on its fade.
            if (Phase == ChasePhase.Passed) SteerRival();
            look.Show(Maths.Lerp(from, to, t / seconds));
            yield return null;
        }
        look.Show(to);
    }

    IEnumerator FadeRivalOut()
    {
        yield return FadeRival(0f, 1f, RivalFadeOutSeconds);
        DespawnRival();
    }

    void WithdrawRival()
    {
        if (rivalEntrant != null) RaceSession.Instance?.UnregisterDynamicEntrant(rivalEntrant);
        rivalEntrant = null;
    }

    void DespawnRival()
    {
        // Unregisters the entrant before its car is destroyed. Without a rival the remaining steps
        // only reset state.
        WithdrawRival();
        rival.OrNull()?.Car.Node.Destroy();
        (rival, Phase, lastChaseGap) = (null!, ChasePhase.None, float.NaN);
        Hud?.HideTutorialChase();
    }
}
