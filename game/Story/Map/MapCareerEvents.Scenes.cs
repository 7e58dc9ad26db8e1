using System.Runtime.CompilerServices;
using Vantor.Cutscenes;
using Vantor.Story.Dialogue;

namespace Vantor.Story;

// An event's conversations. Whatever is given to go on with is called exactly once, also when a scene is missing or refused.
public static partial class MapCareerEvents
{
    /// <summary>The moments of a run at which an event may have a scene.</summary>
    public static class Trigger
    {
        public const string RunStart = "run_start", DemonstrationComplete = "demonstration_complete";
        public const string ChargeReady = "charge_ready", NitroActivated = "nitro_activated";
        public const string Win = StoryRaceContext.WinTrigger, Loss = StoryRaceContext.LossTrigger;
    }

    const string StandInSpeakerId = "duvade_zaruza";

    // Definitions are made anew with the catalogue, and their entries go with them.
    static readonly ConditionalWeakTable<MapEventDefinition, ResolvedScenes> resolved = [];

    public static ResolvedScenes Resolve(MapEventDefinition pin) =>
        resolved.GetValue(pin, static pin => new(pin, VisitCutscene(pin), PreRaceCutscene(pin)!, WinCutscene(pin)!));

    /// <summary>Those of the story's next two events, under the map's cover: at their start they would hold up a frame.</summary>
    public static void ReadNextScenes()
    {
        if (NextStory is not { } next) return;
        Resolve(next);
        if (NextStoryAfter(next) is { } later) Resolve(later);
        DialoguePlayer.Prepare();
    }

    /// <summary>For an event whose card is open: the pictures of the conversation that START begins.</summary>
    public static void ReadFirstPictures(MapEventDefinition pin)
    {
        if (!SideWork.IsSide(pin) && Resolve(pin).Scenes is [var first, ..]) DialoguePlayer.ReadAhead(FindScene(first));
    }

    /// <summary>For a run that is about to begin, under its cover: the pictures of whatever is said on the way and after it.</summary>
    public static void ReadRunPictures(string? eventId)
    {
        if (Find(eventId) is not { } pin) return;
        foreach (string scene in Resolve(pin).TriggerScenes) DialoguePlayer.ReadAhead(FindScene(scene[(scene.IndexOf(':') + 1)..]));
        if (Resolve(pin).AfterScenes is [var after, ..]) DialoguePlayer.ReadAhead(FindScene(after));
        DialoguePlayer.ReadAhead(ResolvedScenes.DialoguesOf(WinCutscene(pin)).FirstOrDefault());
    }

    public static bool HasTrigger(string? eventId, string? trigger) => ScenesFor(eventId, trigger).Count > 0;

    public static void PlayTrigger(string? eventId, string? trigger, Action? goOn) => PlayScenes(ScenesFor(eventId, trigger), goOn);

    public static IEnumerator PlayTriggerAndWait(string eventId, string trigger)
    {
        bool over = false;
        PlayTrigger(eventId, trigger, () => over = true);
        while (!over) yield return null;
    }

    public static void PlayAfterScenes(string? eventId, Action goOn) => PlayScenes(Find(eventId) is { } pin ? Resolve(pin).AfterScenes : [], goOn);

    /// <summary>Scenes that are set in the garage wait until the job has landed there.</summary>
    public static void PlayAfterScenesOnDelivery(RaceConfig config, Action goOn)
    {
        if (!GarageTalk.Applies(Find(config?.MapEventId)))
        {
            PlayAfterScenes(config?.MapEventId, goOn);
            return;
        }
        pendingGarageEventId = config!.MapEventId;
        goOn?.Invoke();
    }

    public static void PlayScenes(IEnumerable<string> ids, Action? goOn) =>
        PlayDialogues(new(ids.Select(FindScene).OfType<DialogueDefinition>()), goOn);

    /// <summary>The event's visit, if it has one, and then these scenes: in the garage when that is its place.</summary>
    public static void PlayEventScenes(MapEventDefinition pin, IReadOnlyList<string> scenes, bool leaveToMap, Action goOn)
    {
        bool visits = Resolve(pin).HasVisit, inGarage = GarageTalk.Applies(pin) && (visits || scenes.Count > 0);
        Action atTheEnd = inGarage && leaveToMap ? () => GarageTalk.Leave(goOn) : goOn;
        if (visits) PlayVisit(pin, () => PlayScenes(scenes, atTheEnd), inGarage ? GarageTalk.LandNow : null);
        else if (!inGarage || !GarageTalk.Enter(() => PlayScenes(scenes, atTheEnd))) PlayScenes(scenes, goOn);
    }

    /// <summary>Plays an event that has no race, and completes it.</summary>
    public static bool RunStandIn(MapEventDefinition pin)
    {
        ResolvedScenes scenes = Resolve(pin);
        string[] all = [.. scenes.Scenes, .. scenes.AfterScenes];
        string which = $"[MapEvent] {pin.Id} ({pin.Kind}, {pin.Location})";
        if (scenes.HasVisit || all.Length > 0)
        {
            if (pin.Whitebox && !scenes.HasVisit) Log.Warning($"{which} plays its scenes but has no gameplay yet.");
            PlayEventScenes(pin, all, leaveToMap: true, () => CompleteStandIn(pin));
        }
        else if (Application.IsDevelopmentBuild)
        {
            Log.Warning($"{which} has no scene and ran as a stand-in.");
            PlayDialogues(new([StandInLine(pin)]), () => CompleteStandIn(pin));
        }
        else
        {
            Log.Warning($"[MapEvent] {pin.Id} has no scene; completed without a stand-in line.");
            CompleteStandIn(pin);
        }
        return true;
    }

    static CutsceneDefinition? VisitCutscene(MapEventDefinition pin) => Assets.Load<CutsceneDefinition>(CareerCutscenePath + pin.Id + VisitSuffix);

    static IReadOnlyList<string> ScenesFor(string? eventId, string? trigger) => Find(eventId) is { } pin ? Resolve(pin).For(trigger) : [];

    static DialogueDefinition? FindScene(string id)
    {
        if (ContentRegistry.GetDialogueById(id) is { Lines.Count: > 0 } dialogue) return dialogue;
        Log.Warning($"[MapEvent] Scene '{id}' is missing or has no lines.");
        return null;
    }

    static DialogueDefinition StandInLine(MapEventDefinition pin) => DialogueDefinition.CreatePlaceholder(
        pin.Id, (ContentRegistry.GetCharacterById(pin.SpeakerId) ?? ContentRegistry.GetCharacterById(StandInSpeakerId))!,
        "[WHITEBOX] " + pin.WhiteboxLine.OrIfEmpty($"{pin.Title}: this scene is not written yet."));

    static void PlayDialogues(Queue<DialogueDefinition> dialogues, Action? goOn)
    {
        if (!dialogues.TryDequeue(out var next) || !DialoguePlayer.Play(next, () => PlayDialogues(dialogues, goOn))) goOn?.Invoke();
        else if (dialogues.TryPeek(out var later)) DialoguePlayer.ReadAhead(later);
    }

    static void PlayVisit(MapEventDefinition pin, Action goOn, Action? beforeStaging)
    {
        CutsceneDefinition? visit = VisitCutscene(pin);
        if (!CutsceneRunner.PlayWithOutcome(visit!, OnEnded, beforeStaging: beforeStaging)) PlayOverTheMap("visit scene could not start");

        void OnEnded(CutsceneOutcome outcome)
        {
            if (outcome == CutsceneOutcome.Failed) PlayOverTheMap("visit set failed to load");
            else goOn();
        }

        void PlayOverTheMap(string why)
        {
            Log.Warning($"[MapEvent] {pin.Id}: {why}; its dialogue plays over the map.");
            PlayDialogues(new(ResolvedScenes.DialoguesOf(visit)), goOn);
        }
    }
}
