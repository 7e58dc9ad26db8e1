using Vantor.Cutscenes;

namespace Vantor.Story.Dialogue;

/// <summary>Plays one conversation at a time. Its events name the dialogue and its lines as authored, whatever was left out.</summary>
public sealed class DialoguePlayer : Component
{
    public const string OverlayPrefabResource = "UI/Menu/Screens/DialogueOverlay";

    static DialoguePlayer instance;

    DialogueUIController ui;
    DialogueDefinition? activeDialogue;
    Action? completion;
    int heldFirstLine;
    bool holdingFirstLine;

    public static event Action<DialogueDefinition> DialogueStarted;
    public static event Action<DialogueDefinition, int> DialogueProgressed;

    /// <summary>Raised after the completion, which may have begun the next conversation, and after an abort.</summary>
    public static event Action<DialogueDefinition> DialogueFinished;

    public static bool IsPlaying => Overlay is { IsPlaying: true };

    /// <summary>As authored.</summary>
    public static DialogueDefinition? Current => instance.OrNull()?.activeDialogue?.Authored;

    /// <summary>Where the present speaker stands in front of the picture; <see cref="DialogueSide.Auto"/> if nobody does.</summary>
    public static DialogueSide SpeakerSide => Overlay is { IsPlaying: true } overlay ? overlay.ActiveSide : DialogueSide.Auto;

    /// <summary>How much there is to see of the conversation, also while it closes.</summary>
    public static float Opacity => Overlay is { } overlay ? overlay.Opacity : 0f;

    /// <summary>A picture that a narrator tells of stands before the scene, which may change behind it.</summary>
    public static bool HidesScene => Overlay is { HidesScene: true };

    internal static DialogueUIController? Overlay => instance.OrNull()?.ui.OrNull();

    public static bool Play(string dialogueId, Action? onComplete = null)
    {
        if (ContentRegistry.GetDialogueById(dialogueId) is { } dialogue) return Play(dialogue, onComplete);
        Log.Warning($"[Dialogue] No dialogue with id '{dialogueId}'.");
        return false;
    }

    /// <summary>False when refused; the completion is then never called.</summary>
    /// <param name="sceneLit">What lies behind the overlay is not dimmed.</param>
    public static bool Play(DialogueDefinition dialogue, Action? onComplete = null, bool sceneLit = false)
    {
        if (dialogue is not { Lines.Count: > 0 })
        {
            Log.Warning("[Dialogue] Dialogue is null or has no lines.");
            return false;
        }
        if (IsPlaying)
        {
            Log.Warning($"[Dialogue] Already playing '{instance.activeDialogue?.Id}'; ignoring '{dialogue.Id}'.");
            return false;
        }
        if (dialogue.HasConditionalLines || dialogue.lines.Contains(null!))
            dialogue = dialogue.Filtered(line => line != null && DialogueLineConditions.Holds(line.ShowIf));
        if (dialogue.Lines.Count > 0) return Ensure().Begin(dialogue, onComplete, sceneLit);
        onComplete?.Invoke();
        return true;
    }

    /// <summary>Makes the overlay, so that the first conversation need not.</summary>
    public static void Prepare() => Ensure().EnsureOverlay();

    /// <summary>Has other threads read the pictures that a conversation opens with, while the player looks at something else.</summary>
    public static void ReadAhead(DialogueDefinition? dialogue)
    {
        if (dialogue?.lines.Find(static line => line != null && DialogueLineConditions.Holds(line.ShowIf)) is { } first)
            DialogueUIController.ReadAhead(first);
    }

    /// <summary>Ends the conversation without its completion.</summary>
    public static void Abort()
    {
        if (!IsPlaying) return;
        var dialogue = instance.activeDialogue;
        (instance.activeDialogue, instance.completion) = (null, null);
        instance.ui.Abort();
        DialogueFinished.Raise(dialogue?.Authored!);
    }

    /// <summary>Takes the dimmer over until the cutscene ends.</summary>
    public static void Dim(float alpha, Color color, float seconds, CutsceneEase ease)
    {
        if (Ensure().EnsureOverlay()) instance.ui.SetDim(alpha, color, seconds, ease);
    }

    public static void ReportLineShown(DialogueDefinition dialogue, int lineIndex)
    {
        if (dialogue == null || lineIndex < 0) return;
        if (instance.holdingFirstLine) instance.heldFirstLine = lineIndex;
        else DialogueProgressed.Raise(dialogue.Authored, dialogue.AuthoredLineIndex(lineIndex));
    }

    protected override void OnCreate()
    {
        if (instance.IsAlive())
        {
            Node.Destroy();
            return;
        }
        instance = this;
        CutsceneRunner.Finished += OnCutsceneFinished;
    }

    protected override void OnDestroy()
    {
        if (instance == this) instance = null!;
        CutsceneRunner.Finished -= OnCutsceneFinished;
    }

    static DialoguePlayer Ensure()
    {
        if (instance.IsAlive()) return instance;
        var node = new Node("__DialoguePlayer");
        node.KeepAcrossScenes();
        return node.Add<DialoguePlayer>();
    }

    // The overlay shows the first line at once, but listeners must hear of the start before it.
    bool Begin(DialogueDefinition dialogue, Action? onComplete, bool sceneLit)
    {
        if (!EnsureOverlay()) return false;
        (activeDialogue, completion) = (dialogue, onComplete);
        (heldFirstLine, holdingFirstLine) = (-1, true);
        bool playing = ui.Play(dialogue, OnOverlayFinished, sceneLit);
        holdingFirstLine = false;
        if (!playing)
        {
            (activeDialogue, completion) = (null, null);
            return false;
        }
        DialogueStarted.Raise(dialogue.Authored);
        ReportLineShown(dialogue, heldFirstLine);
        return true;
    }

    bool EnsureOverlay()
    {
        if (ui.IsAlive()) return true;
        if (Assets.Load<Template>(OverlayPrefabResource)?.Instantiate(Node) is not { } overlay)
        {
            Log.Error($"[Dialogue] Missing overlay prefab: {OverlayPrefabResource}.");
            return false;
        }
        overlay.Name = "DialogueOverlayCanvas";
        if (overlay.TryGet(out ui!)) return true;
        Log.Error("[Dialogue] DialogueOverlay prefab has no DialogueUIController on its root.");
        overlay.Destroy();
        return false;
    }

    void OnOverlayFinished()
    {
        var (dialogue, done) = (activeDialogue, completion);
        (activeDialogue, completion) = (null, null);
        try
        {
            done?.Invoke();
        }
        finally
        {
            DialogueFinished.Raise(dialogue?.Authored!);
        }
    }

    void OnCutsceneFinished(CutsceneDefinition scene) => ui.OrNull()?.ClearDimOverride();
}
