/*
 * Follows the garage's light through a scripted player: it must change to morning only once the
 * intro dialogue plays, and its table of hours must cover the pairings of time and weather but
 * one.
 */
using Vantor.Places;
using Vantor.Story;
using Vantor.Story.Dialogue;

namespace Vantor.Tests.Places;

public sealed class StoryHourLightTests : SceneTest
{
    [Fact]
    public void TheNextMorningBreaksInTheGarageWhileANarratorsPictureHidesIt()
    {
        var player = ScriptedPlayer.Boot("--screen Garage");
        var place = Scenes.Find<StoryHourLight>().Node.Parent;
        var morning = Assets.Load<Material>("Materials/Places/Morning");
        SeasonPlayer.PlayMission(PrologueProgress.FirstDayMissionId, "Citizen");
        player.Wait(1f);
        // The mission alone must not bring the morning; without this check the later one could
        // pass on a garage that was bright from the start.
        Assert.False(IsMorning());

        DialoguePlayer.Play("intro.first_run");
        player.Wait(1f);
        Assert.True(IsMorning());

        bool IsMorning() => place.FindAllInChildren<Renderer>().Any(renderer => renderer.Materials.Contains(morning));
    }

    [Fact]
    public void TheGarageHasALightForEveryHourAndWeatherBesidesTheClearEveningOfItsBake()
    {
        ScriptedPlayer.Boot("--screen Garage");
        var lights = Scenes.Find<StoryHourLight>().hours.Select(hour => (hour.Time, hour.Weather)).ToHashSet();
        // The set drops duplicates, so an hour listed twice can't hide a missing one. With 4 times
        // and 3 weathers, 11 distinct pairs would be needed.
        Assert.Equal(Enum.GetValues<TrackTimeOfDay>().Length * Enum.GetValues<TrackWeather>().Length, lights.Count + 1);
        Assert.DoesNotContain((TrackTimeOfDay.Sunset, TrackWeather.Clear), lights);
    }
}
