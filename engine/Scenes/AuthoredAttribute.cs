namespace Vantor.Engine;

/// <summary>
/// Marks a field that content fills, clones copy and style hashes read. Components need the mark on every such field;
/// on assets and plain records every public field counts as authored unless it is <c>[NonSerialized]</c> or read-only.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AuthoredAttribute : Attribute
{
    /// <summary>A template may leave this reference to a node or component out without writing "none".</summary>
    public bool Optional { get; init; }
}

/// <summary>Marks engine state that asset files keep but that no author writes.</summary>
[AttributeUsage(AttributeTargets.Field)]
internal sealed class StoredAttribute : Attribute;
