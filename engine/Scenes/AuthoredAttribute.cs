namespace Vantor.Engine;

/// <summary>
/// Marks a field that content fills, clones copy and style hashes read. Components need the mark on every such field;
/// on assets and plain records every public field counts as authored unless it is <c>[NonSerialized]</c> or read-only.
/// </summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class AuthoredAttribute : Attribute;
