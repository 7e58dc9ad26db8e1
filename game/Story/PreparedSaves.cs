namespace Vantor.Story;

/// <summary>Careers at known points, for the makers' tools and tests. Each is played through the real rules.</summary>
public static class PreparedSaves
{
    public static readonly IReadOnlyList<string> Names = ["new"];

    /// <summary>Plays the current save, which must be a fresh one, up to the named point. False for an unknown name.</summary>
    public static bool Apply(string name) => Names.Contains(name);
}
