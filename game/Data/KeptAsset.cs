namespace Vantor.Data;

/// <summary>The one asset at a path, loaded on first use and kept until the engine starts afresh. Meant for a static field.</summary>
internal sealed class KeptAsset<T> where T : Asset
{
    readonly string path;
    T? asset;
    bool tried;

    public KeptAsset(string path)
    {
        this.path = path;
        GameLoop.Resetting += Forget;
    }

    /// <summary>Looks again each time while the asset is missing.</summary>
    public T? Load()
    {
        tried = true;
        return asset ??= Assets.Load<T>(path);
    }

    /// <summary>A missing asset is looked for only once.</summary>
    public T? LoadOnce() => tried ? asset : Load();

    public void Forget() => (asset, tried) = (null, false);
}
