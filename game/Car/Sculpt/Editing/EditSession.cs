namespace Vantor.BodySculpt;

/// <summary>
/// Lets a player pull a body by its lines, on both sides at once if wanted, as far as its rig allows. Every change can be undone.
/// Nothing allocates once it is made.
/// </summary>
public sealed partial class EditSession
{
    const float SameValueSquared = 1e-14f;

    readonly Vector4[][] history;
    int cursor, historyCount = 1;

    /// <exception cref="ArgumentException">The asset was made for another rig.</exception>
    public EditSession(EditAsset asset, State state, int undoCapacity)
    {
        if (asset == null || state == null || asset.rig != state.Rig)
            throw new ArgumentException("Editing asset and state must use the same rig.");
        (Asset, State, Surface) = (asset, state, new SurfaceQuery(asset));
        history = new Vector4[Math.Max(undoCapacity + 1, 2)][];
        for (int i = 0; i < history.Length; i++) history[i] = new Vector4[RigAsset.Capacity];
        State.CopyTo(history[0]);
    }

    /// <summary>The body has a new shape: a pull has ended, or was taken back.</summary>
    public event Action Committed;

    public EditAsset Asset { get; }
    public State State { get; }
    public SurfaceQuery Surface { get; }

    /// <summary>Whether the other side follows. Only to be changed between pulls.</summary>
    public bool Mirror { get; set; } = true;

    public bool IsDragging { get; private set; }

    /// <summary>The last step could not go as far as was asked.</summary>
    public bool HitLimit { get; private set; }

    public bool CanUndo => !IsDragging && cursor > 0;
    public bool CanRedo => !IsDragging && cursor < historyCount - 1;

    public void Undo()
    {
        if (CanUndo) Restore(cursor - 1);
    }

    public void Redo()
    {
        if (CanRedo) Restore(cursor + 1);
    }

    public void ResetAll()
    {
        Cancel();
        State.Reset();
        PushHistory();
        Committed?.Invoke();
    }

    /// <summary>Gives one line its factory shape back.</summary>
    public void ResetFeature(int feature)
    {
        Begin(feature, pathCoordinate: 0, pivot: Vector3.Zero, radius: float.MaxValue);
        start.CopyTo(desired, 0);
        foreach (int control in Asset.features[feature].controls) desired[control] = Vector4.Zero;
        ApplyMirrorIncrements();
        AcceptDesired();
        End();
    }

    void Restore(int snapshot)
    {
        cursor = snapshot;
        State.Replace(history[cursor]);
        Committed?.Invoke();
    }

    /// <summary>What had been undone is forgotten, and when there is no room left, so is the oldest shape.</summary>
    void PushHistory()
    {
        if (cursor < history.Length - 1) cursor++;
        else
        {
            Vector4[] oldest = history[0];
            Array.Copy(history, 1, history, 0, history.Length - 1);
            history[^1] = oldest;
        }
        historyCount = cursor + 1;
        State.CopyTo(history[cursor]);
    }
}
