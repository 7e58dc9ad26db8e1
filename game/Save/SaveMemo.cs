namespace Vantor.Save;

/// <summary>An answer from the save that is too dear to work out on every frame. It is kept until the save changes.</summary>
public sealed class SaveMemo<T>(Func<T> compute)
{
    PlayerSaveData? tree;
    long serial;

    public T Value
    {
        get
        {
            if (tree == SaveCoordinator.Data && serial == SaveCoordinator.ChangeSerial) return field;
            field = compute();
            (tree, serial) = (SaveCoordinator.Data, SaveCoordinator.ChangeSerial);
            return field;
        }
    } = default!;

    public void Invalidate() => tree = null;
}
