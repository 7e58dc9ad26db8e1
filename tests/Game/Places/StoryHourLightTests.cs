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
        Assert.False(IsMorning());

        DialoguePlayer.Play("intro.first_run");
        player.Wait(1f);
        Assert.True(IsMorning());

        bool IsMorning() => place.FindAllInChildren<Renderer>().Any(renderer => renderer.Materials.Contains(morning));
    }
}
