namespace Vantor.Engine;

/// <summary>Content that is loaded by path and shared: definitions, settings, templates, meshes, textures, materials.</summary>
public abstract class Asset : Entity
{
    [Stored] string name = "";

    /// <summary>The last part of the path for a loaded asset.</summary>
    public string Name { get => name; set => name = value; }

    /// <summary>The path that it was loaded from; null for one made in code or stored inside another.</summary>
    public string? AssetPath { get; internal set; }

    /// <summary>After its fields have been filled from a file.</summary>
    protected internal virtual void OnLoaded() { }

    protected virtual void OnDestroy() { }

    public sealed override void DestroyNow()
    {
        if (IsDestroyed) return;
        IsDestroyed = true;
        OnDestroy();
    }

    public override string ToString() => AssetPath ?? name;

    internal void PlaceAt(string path)
    {
        AssetPath = path;
        name = path[(path.LastIndexOf('/') + 1)..];
    }
}
