using Vantor.App;
using Vantor.Cutscenes;
using Vantor.Story.Dialogue;

namespace Vantor.Story;

/// <summary>
/// What a won event has yet to tell, and its prize. The save keeps both until then, so whoever leaves before that meets them on the map.
/// </summary>
public static class ClosingScenes
{
    static ClosingScenes()
    {
        DialoguePlayer.DialogueFinished += static talk => Strike([talk]);
        CutsceneRunner.Finished += static scene => Strike(ResolvedScenes.DialoguesOf(scene));    // with all that was skipped
    }

    public static bool AreDue => Due.Count > 0;

    static List<string> Due => StorySave.Data.closingSceneIds;

    internal static void Await(MapEventDefinition pin) => Await(IdsOf(pin));

    internal static void Await(IEnumerable<string> ids) => Due.AddRange(ids.Except(Due));

    /// <summary>A prize is unveiled after the talks, and waits under its event's id.</summary>
    internal static void AwaitPrize(MapEventDefinition pin) => Await([pin.Id]);

    internal static void Forget() => Due.Clear();

    /// <summary>Takes up one event's telling where it broke off.</summary>
    public static void PlayOn(Action<WheelSpinPrize> unveil)
    {
        string next = Due[0];
        var pin = Array.Find(MapCareerEvents.Definitions, pin => IdsOf(pin).Contains(next));
        string[] rest = [.. Due.TakeWhile(id => id == next || (pin != null && IdsOf(pin).Contains(id)))];
        if (EarlyCareerReceipts.EventPrize(next) is { } prize)
        {
            End();
            unveil(prize);
        }
        else if (pin == null) MapCareerEvents.PlayScenes(rest, End);
        else if (MapCareerEvents.WinCutscene(pin) is { } filmed && Names(filmed, next))
            CutsceneRunner.Play(WithoutItsRoad(filmed, next), End);
        else MapCareerEvents.PlayEventScenes(pin, rest, leaveToMap: true, End);

        void End() => Strike(rest);
    }

    /// <summary>It is being unveiled elsewhere.</summary>
    public static void StrikePrize() => Strike([.. Due.Where(static id => EarlyCareerReceipts.EventPrize(id) != null)]);

    static IEnumerable<string> IdsOf(MapEventDefinition pin) =>
        ResolvedScenes.For(pin.TriggerScenes, MapCareerEvents.Trigger.Win).Concat(pin.AfterScenes);

    static bool Names(CutsceneDefinition scene, string id) => ResolvedScenes.DialoguesOf(scene).Any(talk => talk.Id == id);

    /// <summary>What can be shown anywhere: the talks from this one on, with their light, their songs and their snow.</summary>
    static CutsceneDefinition WithoutItsRoad(CutsceneDefinition scene, string from)
    {
        List<CutsceneStep> steps = [.. scene.Steps.Where(static step => step is
            { kind: not (CutsceneStepKind.Camera or CutsceneStepKind.CarMove or CutsceneStepKind.CarFx) })];
        while (steps.FindIndex(static step => step.dialogue != null) is var first && steps[first].dialogue.Id != from)
            steps.RemoveRange(0, first + 1);
        return new() { id = scene.Id, steps = steps };
    }

    static void Strike(IEnumerable<DialogueDefinition> talks) => Strike([.. talks.Select(static talk => talk?.Id)!]);

    // Closing the game ends them too, but nobody has heard the rest.
    static void Strike(string[] ids)
    {
        if (!Application.IsQuitRequested && Due.RemoveAll(ids.Contains) > 0) SaveCoordinator.RequestCommit(SaveReason.Story);
    }
}
