using System.Collections.Concurrent;

namespace Vantor.Engine;

/// <summary>
/// The name of a shader property or keyword. A text converts by itself; code that runs every frame keeps the id in a field.
/// </summary>
public sealed class ShaderId
{
    static readonly ConcurrentDictionary<string, ShaderId> known = new();
    static int count;

    ShaderId(string name) => Name = name;

    public string Name { get; }

    internal int Index { get; } = Interlocked.Increment(ref count) - 1;
    internal bool IsGlobalKeywordOn { get; set; }

    public static ShaderId Of(string name) => known.GetOrAdd(name, static text => new ShaderId(text));

    public static implicit operator ShaderId(string name) => Of(name);

    public override string ToString() => Name;

    /// <summary>As a keyword, it is on for all shaders until the result is disposed of.</summary>
    internal Lit TurnOn()
    {
        IsGlobalKeywordOn = true;
        return new Lit(this);
    }

    internal static void ClearGlobalKeywords()
    {
        foreach (ShaderId id in known.Values) id.IsGlobalKeywordOn = false;
    }

    internal readonly struct Lit(ShaderId keyword) : IDisposable
    {
        public void Dispose() => keyword.IsGlobalKeywordOn = false;
    }
}
