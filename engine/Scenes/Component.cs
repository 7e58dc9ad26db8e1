namespace Vantor.Engine;

/// <summary>Behaviour or data on a node. Override the hooks that you need; an exception in one is logged and harms no other.</summary>
public abstract class Component : Entity
{
    [Stored] Node node = null!;
    [Authored] bool enabled = true;

    List<Routine>? routines;
    bool created, destroying;

    public Node Node => node;

    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;
            enabled = value;
            if (node != null) RefreshRunning();
        }
    }

    /// <summary>True between the enabled and the disabled hook: enabled, on a node that is active in the tree.</summary>
    public bool IsRunning { get; private set; }

    /// <summary>Step and frame hooks run by this number, then by age. It must not change. See <see cref="HookOrder"/>.</summary>
    protected internal virtual int Order => HookOrder.Default;

    internal bool HadFirstFrame { get; set; }

    /// <summary>One bit for each hook list that holds this component.</summary>
    internal int Listed { get; set; }

    /// <summary>Once, when the node is first active, even if the component is disabled.</summary>
    protected virtual void OnCreate() { }

    protected virtual void OnEnable() { }

    /// <summary>Once, before the first step or frame hook, and only if the component still runs by then.</summary>
    protected virtual void OnFirstFrame() { }

    protected virtual void OnPhysicsStep() { }

    protected virtual void OnFrame() { }

    /// <summary>After all frame hooks and routines.</summary>
    protected virtual void OnLateFrame() { }

    /// <summary>Also before destruction.</summary>
    protected virtual void OnDisable() { }

    /// <summary>Only if the creation hook has run.</summary>
    protected virtual void OnDestroy() { }

    /// <summary>This node, or one above it, was given another parent.</summary>
    protected virtual void OnParentChanged() { }

    /// <summary>A direct child came, went or changed its place.</summary>
    protected virtual void OnChildrenChanged() { }

    /// <summary>The window was minimised or restored, or the game is about to quit.</summary>
    protected virtual void OnPause(bool paused) { }

    protected virtual void OnFocus(bool focused) { }

    protected virtual void OnQuit() { }

    /// <summary>
    /// Runs the steps up to their first wait at once, the rest once a frame; see <see cref="Wait"/>. Deactivating the node or
    /// destroying the component ends them for good, disabling the component does not. On an inactive node nothing starts.
    /// </summary>
    public Routine StartRoutine(IEnumerator steps)
    {
        var routine = new Routine(this, steps);
        if (destroying || !node.IsActiveInTree)
        {
            routine.Stop();
            return routine;
        }
        routines ??= [];
        routines.RemoveAll(static old => old.IsDone);
        routines.Add(routine);
        Scheduler.Start(routine);
        return routine;
    }

    /// <summary>Ends a routine; null is fine.</summary>
    public void StopRoutine(Routine? routine) => routine?.Stop();

    public void StopAllRoutines()
    {
        while (routines is [.., var last])
        {
            routines.RemoveAt(routines.Count - 1);
            last.Stop();
        }
    }

    public sealed override void DestroyNow()
    {
        if (destroying) return;
        destroying = true;
        RefreshRunning();
        StopAllRoutines();
        Call(Hook.Destroy);
        node.Detach(this);
        IsDestroyed = true;
    }

    public override string ToString() => $"{GetType().Name} on {node?.Path}";

    internal void AttachTo(Node owner) =>
        node = node == null ? owner : throw new InvalidOperationException($"{this} cannot be added to a second node.");

    internal void CreateIfDue()
    {
        if (created || destroying || !node.IsActiveInTree) return;
        created = true;
        Call(Hook.Create);
    }

    internal void RefreshRunning()
    {
        bool shouldRun = created && enabled && !destroying && node.IsActiveInTree;
        // What gave itself up in its creation hook, as a second instance of a service does, never starts.
        if (shouldRun && !IsRunning && !HadFirstFrame && (IsDoomed || node.IsDoomed)) return;
        if (shouldRun != IsRunning)
        {
            IsRunning = shouldRun;
            if (shouldRun) Scheduler.Enlist(this);
            Call(shouldRun ? Hook.Enable : Hook.Disable);
        }
        if (!node.IsActiveInTree) StopAllRoutines();
    }

    internal void Call(Hook hook)
    {
        if (!created) return;
        GameLoop.Working?.Invoke(this, false);
        try
        {
            switch (hook)
            {
                case Hook.PhysicsStep: OnPhysicsStep(); break;
                case Hook.Frame: OnFrame(); break;
                case Hook.LateFrame: OnLateFrame(); break;
                case Hook.FirstFrame: OnFirstFrame(); break;
                case Hook.Create: OnCreate(); break;
                case Hook.Enable: OnEnable(); break;
                case Hook.Disable: OnDisable(); break;
                case Hook.Destroy: OnDestroy(); break;
                case Hook.ParentChanged: OnParentChanged(); break;
                case Hook.ChildrenChanged: OnChildrenChanged(); break;
                case Hook.Pause: OnPause(Application.IsPaused); break;
                case Hook.Focus: OnFocus(Application.IsFocused); break;
                case Hook.Quit: OnQuit(); break;
            }
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"{this}, On{hook}");
        }
        GameLoop.Working?.Invoke(this, true);
    }
}

internal enum Hook
{
    PhysicsStep, Frame, LateFrame, FirstFrame, Create, Enable, Disable, Destroy, ParentChanged, ChildrenChanged, Pause, Focus, Quit,
}
