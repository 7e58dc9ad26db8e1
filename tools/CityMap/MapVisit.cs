using Vantor.CityMap;
using Vantor.Story;
using Vantor.Story.Dialogue;
using Vantor.UI.CityMap;
using Vantor.UI.Framework;
using Vantor.UI.Samples;

namespace Vantor.Tools;

/// <summary>The real game on its city map, walked through the season by the rules, with no race driven.</summary>
public sealed class MapVisit
{
    readonly Queue<SeasonWalk.Step> steps = new(SeasonWalk.Steps());

    public MapVisit(Arguments arguments) => Player = ScriptedPlayer.Begin(arguments.With("screen", "Sample"));

    public ScriptedPlayer Player { get; }
    public VuviriCityMapScreenView View => Player.View<VuviriCityMapScreenView>();
    public VuviriCityMapPresenter Presenter => MenuAreaManager.Instance.Get<VuviriCityArea>().Presenter;
    public string NextStep => steps.TryPeek(out var step) ? step.Name : null;

    /// <summary>Opens the map as it is before a step of <see cref="SeasonWalk"/>, or at "end".</summary>
    public MapVisit Before(string stepName)
    {
        if (stepName != "end" && !steps.Any(step => step.Name == stepName))
            throw new UsageException($"\"{stepName}\" is none of: {string.Join(", ", steps.Select(step => step.Name))}, end.");
        Leave();
        while (NextStep != null && NextStep != stepName) steps.Dequeue().Play();
        SeasonPlayer.OpenMap();
        MapPinClearBeat.Snapshot();
        return Open();
    }

    /// <summary>Leaves, wins the next step and returns, so that the celebration and the reveals are about to play.</summary>
    public MapVisit ComeBackFromNextStep()
    {
        Leave();
        List<string> seen = [.. StorySave.Data.seenRegions];
        steps.Dequeue().Play();
        SeasonPlayer.SeeLevelUps();
        StorySave.Data.seenRegions.RemoveAll(region => !seen.Contains(region));
        MapCareerEvents.InvalidateRegions();
        return Open();
    }

    public MapVisit Leave() => Player.Settle().CurrentScreen != MenuNavigator.VuviriCityMap
        ? this
        : Show(PrologueProgress.Complete ? typeof(SampleScreenView) : MenuNavigator.Garage);

    public MapVisit Open()
    {
        // The opening races are started by their missions, which wait on the map.
        if (NextStep is PrologueProgress.FirstRunMissionId or PrologueProgress.VurovMissionId)
        {
            StoryMissionFlow.Start(PrologueProgress.PendingMission);
            return HearOutUntil(() => Player.CurrentScreen == MenuNavigator.VuviriCityMap);
        }
        return Show(MenuNavigator.VuviriCityMap);
    }

    public MapVisit Rest()
    {
        Player.Wait(0.2f);
        HearOutUntil(() => !View.BeatActive && !View.MapRevealPlaying && !Presenter.CameraRig.IsEasing);
        Player.Wait(0.5f);
        return this;
    }

    MapVisit HearOutUntil(Func<bool> done)
    {
        const int MostPresses = 300;
        for (int i = 0; DialoguePlayer.IsPlaying || !done(); i++)
        {
            if (i == MostPresses) throw new PlayException("The map never came to rest.");
            if (DialoguePlayer.IsPlaying) Player.TapAnywhere();
            Player.Wait(0.1f);
        }
        return this;
    }

    MapVisit Show(Type screen)
    {
        if (Player.Settle().CurrentScreen == screen) return this;
        StoryMissionFlow.Cancel();
        Player.Navigator.ResetTo(null, screen, SlideDirection.Right, immediate: true);
        Player.WaitUntil(() => Player.CurrentScreen == screen, screen.Name);
        return this;
    }
}
