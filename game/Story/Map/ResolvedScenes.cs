/*
 * Divides an event's dialogues between its cutscenes and the map, so that the map does not repeat
 * what a cutscene plays. The constructor collects the dialogue ids found in the cutscenes and
 * keeps only the pin's entries that are not among them. For then picks the remaining trigger
 * scenes by their trigger.
 */
using Vantor.Cutscenes;

namespace Vantor.Story;

/// <summary>The dialogues of an event that are left to the map, since none of its cutscenes plays them.</summary>
public sealed class ResolvedScenes
{
    public ResolvedScenes(MapEventDefinition pin, CutsceneDefinition? visit, params CutsceneDefinition[] others)
    {
        // Must come before the ids are collected, or the dialogues of an unplayable visit would
        // count as staged and be heard nowhere. A null visit matches neither pattern and passes
        // without a warning.
        if (visit is { Steps.Count: 0 } or { StagingResourcePath: null or "" })
        {
            Log.Warning($"[MapEvent] Cutscenes/Career/{pin.Id}.visit has no steps or no stagingResourcePath; the map plays its scenes instead.");
            visit = null;
        }
        HashSet<string> staged = [.. others.Append(visit).SelectMany(DialoguesOf).Select(dialogue => dialogue.Id)];
        Scenes = Kept(pin.Scenes);
        AfterScenes = Kept(pin.AfterScenes);
        TriggerScenes = Kept(pin.TriggerScenes);
        HasVisit = visit != null;

        // Without a colon IndexOf gives -1, so the slice starts at 0 and keeps the whole id;
        // "win:some.dialogue" is tested as "some.dialogue".
        IReadOnlyList<string> Kept(IReadOnlyList<string> entries) => [.. entries.Where(entry => !IsStaged(entry[(entry.IndexOf(':') + 1)..]))];

        bool IsStaged(string id)
        {
            // The second test goes by the id of the dialogue that the registry returns, in case it
            // differs from the one written in the entry.
            if (!staged.Contains(id) && !staged.Contains((ContentRegistry.GetDialogueById(id)?.Id)!)) return false;
            Log.Info($"[MapEvent] {pin.Id}: map skips scene '{id}'; its Career cutscene plays it.");
            return true;
        }
    }

    public IReadOnlyList<string> Scenes { get; }
    public IReadOnlyList<string> AfterScenes { get; }

    /// <summary>Each a trigger, a colon and a dialogue's id.</summary>
    public IReadOnlyList<string> TriggerScenes { get; }

    public bool HasVisit { get; }

    public static IEnumerable<DialogueDefinition> DialoguesOf(CutsceneDefinition? scene) =>
        scene?.Steps.Where(step => step is { kind: CutsceneStepKind.Dialogue, dialogue: not null }).Select(step => step.dialogue) ?? [];

    public IReadOnlyList<string> For(string? trigger) => For(TriggerScenes, trigger!);

    /// <summary>
    /// The colon belongs to the match, so "win" does not pick up an entry for "winner".
    /// </summary>
    public static IReadOnlyList<string> For(IReadOnlyList<string> triggerScenes, string trigger) =>
        [.. triggerScenes.Where(entry => entry.StartsWith(trigger + ":", StringComparison.Ordinal)).Select(entry => entry[(trigger.Length + 1)..])];
}
