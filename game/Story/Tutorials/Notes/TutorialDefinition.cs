using Vantor.Vehicle;

namespace Vantor.Story;

public enum TutorialStepAdvanceMode { HighlightedTargetClicked, SignalReceived, TapAnywhere }

/// <summary>A tutorial of the menus: steps that begin when a signal is published.</summary>
public sealed class TutorialDefinition : Asset
{
    public string id;
    public string triggerSignal;
    public int priority;    // higher runs first
    public bool showOnlyOnce = true;
    public List<string> prerequisiteTutorialIds = [];
    public List<TutorialStepDefinition> steps = [];

    public new string Id => string.IsNullOrWhiteSpace(id) ? Name : id;
    public string TriggerSignal => triggerSignal ?? "";
    public int Priority => priority;
    public bool ShowOnlyOnce => showOnlyOnce;
    public IReadOnlyList<string> PrerequisiteTutorialIds => prerequisiteTutorialIds;
    public IReadOnlyList<TutorialStepDefinition> Steps => steps;
}

/// <summary>A spotlight on a <see cref="TutorialTarget"/>, or without one a card.</summary>
public sealed class TutorialStepDefinition
{
    public string title;    // only on a card
    public float lower;     // units, only on a card: it leaves a tall heading free to read
    public string message;
    public string targetId;
    public TutorialStepAdvanceMode advanceMode;
    public string completionSignal;
    public TutorialGestureKind gesture;
    public float spotlightPadding = 10f;    // pixels

    public string Title => title ?? "";
    public string Message => message ?? "";
    public string TargetId => targetId ?? "";
    public TutorialStepAdvanceMode AdvanceMode => advanceMode;
    public string CompletionSignal => completionSignal ?? "";
    public TutorialGestureKind Gesture => gesture;
    public float SpotlightPadding => spotlightPadding;
    public bool IsCard => string.IsNullOrWhiteSpace(targetId);
}
