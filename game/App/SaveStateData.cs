namespace Vantor.App;

/// <summary>All local progress in one record: the save and the ghosts.</summary>
public sealed class SaveStateData
{
    public const int CurrentVersion = 2;

    public int version;
    public string? generationBase64;
    public List<GhostFileEntry> ghostFiles = [];
}

public sealed class GhostFileEntry
{
    public string? fileName;
    public string? base64;
}
