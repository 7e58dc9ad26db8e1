namespace Vantor.Bakery.Levels;

/// <summary>Keeps each level's sector meshes and visibility on the disk, so that the bake after an edit meshes only what changed.</summary>
public sealed class LevelCache(string folder)
{
    /// <summary>Input hashes say nothing about the code, so a build is good only for the program that made it.</summary>
    static readonly byte[] Program =
        [.. typeof(LevelCache).Module.ModuleVersionId.ToByteArray(), .. typeof(Mesh).Module.ModuleVersionId.ToByteArray()];

    /// <summary>The cache of the project's own levels.</summary>
    public static LevelCache OfProject => new(Path.Combine(Folders.Built, ".levels"));

    /// <summary>None when there is no usable build.</summary>
    public LevelBuild Load(string key)
    {
        if (!File.Exists(FileOf(key))) return null;
        byte[] bytes = File.ReadAllBytes(FileOf(key));
        try
        {
            return bytes.AsSpan().StartsWith(Program) ? AssetFile.Decode(bytes[Program.Length..]) as LevelBuild : null;
        }
        catch (InvalidDataException exception)
        {
            Log.Warning($"[LevelCache] {key} is baked from nothing: {exception.Message}");
            return null;
        }
    }

    public void Store(string key, LevelBuild build)
    {
        var kept = new LevelBuild { sectors = build.sectors, visibility = build.visibility, levelHash = build.levelHash };
        SafeFile.Write(FileOf(key), [.. Program, .. AssetFile.Encode(kept)]);
    }

    public void Forget(string key)
    {
        if (File.Exists(FileOf(key))) File.Delete(FileOf(key));
    }

    string FileOf(string key) => Path.Combine(folder, key + ".build");
}
