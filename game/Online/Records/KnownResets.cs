namespace Vantor.Online;

/// <summary>The roads that have changed, as this game knows them. A server may point them out but add none.</summary>
public static class KnownResets
{
    static KnownResets() => GameLoop.Resetting += () => All = null!;

    public static Catalogue.BoardReset[] All
    {
        get => field ??= WireJson.Read<Catalogue>(File.ReadAllText(Path.Combine(Folders.Built, Catalogue.BuiltFile)))!.resets;
        set;
    }
}
