namespace Vantor.Story;

/// <summary>Marks a control or a thing in the scene, so that a tutorial's step can point at it by id.</summary>
public sealed class TutorialTarget : Component
{
    static readonly Dictionary<string, List<TutorialTarget>> Registry = [];

    [Authored] public string targetId;
    [Authored(Optional = true)] UiRect uiRect;
    [Authored(Optional = true)] Node worldTarget;

    public string TargetId => targetId ?? "";
    public UiRect? UiRect => uiRect ?? Node.Get<UiRect>();
    public Node WorldTarget => worldTarget ?? Node;

    /// <summary>Of several with one id, the one that was enabled last.</summary>
    public static bool TryResolve(string id, [NotNullWhen(true)] out TutorialTarget? target)
    {
        List<TutorialTarget>? targets = Registry.GetValueOrDefault(id ?? "");
        targets?.RemoveAll(listed => !listed.IsAlive());
        target = targets?.FindLast(listed => listed.IsRunning);
        return target != null;
    }

    protected override void OnEnable()
    {
        if (string.IsNullOrWhiteSpace(TargetId)) return;
        if (!Registry.TryGetValue(TargetId, out var targets)) Registry[TargetId] = targets = [];
        if (!targets.Contains(this)) targets.Add(this);
        ContextualTutorialService.NotifyTargetAvailabilityChanged();
    }

    protected override void OnDisable()
    {
        if (Registry.TryGetValue(TargetId, out var targets) && targets.Remove(this) && targets.Count == 0) Registry.Remove(TargetId);
    }
}
