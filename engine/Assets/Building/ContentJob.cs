namespace Vantor.Engine;

/// <summary>One source file on its way through its recipe. Any thread may use it.</summary>
public sealed class ContentJob(string file, string contentFolder, string builtFolder)
{
    readonly Lock gate = new();

    /// <summary>The source below the content folder, with its ending: "CarModels/Citizen.car".</summary>
    public string File => file;

    /// <summary>The same without the ending, which is where its asset usually goes.</summary>
    public string AssetPath => Path.ChangeExtension(file, null);

    public string Name => Path.GetFileNameWithoutExtension(file);
    public string Text => System.IO.File.ReadAllText(Path.Combine(contentFolder, file));

    /// <summary>A job with faults fails the build and runs again next time, whatever stand-in it wrote.</summary>
    public bool HasFaults { get; private set; }

    /// <summary>Told of each input before it is read.</summary>
    internal Action<string>? Reading { get; init; }

    internal SortedSet<string> Inputs { get; } = new(StringComparer.Ordinal);
    internal SortedSet<string> Outputs { get; } = new(StringComparer.Ordinal);

    /// <summary>Builds again when this content file (named with its ending) or anything in this content folder changes.</summary>
    public void DependOn(string fileOrFolder)
    {
        lock (gate)
        {
            if (!Inputs.Add(fileOrFolder)) return;
        }
        Reading?.Invoke(fileOrFolder);
    }

    /// <summary>The text of another content file, which becomes a dependency; null when it is missing.</summary>
    public string? ReadText(string otherFile)
    {
        DependOn(otherFile);
        string path = Path.Combine(contentFolder, otherFile);
        return System.IO.File.Exists(path) ? System.IO.File.ReadAllText(path) : null;
    }

    /// <summary>Stores an asset at a path. Assets written later refer to it by that path.</summary>
    public void Write(string assetPath, Asset asset)
    {
        asset.PlaceAt(assetPath);
        WriteFile(assetPath + AssetFile.Ending, AssetFile.Encode(asset));
    }

    /// <summary>Stores a file in any format below the built folder.</summary>
    public void WriteFile(string builtFile, ReadOnlySpan<byte> bytes)
    {
        string path = Path.Combine(builtFolder, builtFile);
        SafeFile.Write(path, bytes);
        Assets.Refresh(path);
        lock (gate) Outputs.Add(builtFile);
    }

    public void Fault(int line, string text) => Fault(file, line, text);

    public void Fault(string inFile, int line, string text) => Log.Fault(inFile, line, text);

    internal void MarkFaulty() => HasFaults = true;
}
