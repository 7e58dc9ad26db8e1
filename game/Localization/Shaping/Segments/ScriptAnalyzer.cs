/*
 * Looks up the script of each code point, then settles the Common and Inherited ones in two passes
 * over the same array. The forward pass hands on the script before, the backward pass the script
 * after.
 */
namespace Vantor.Localization.Shaping;

/// <summary>Gives every code point a script; spaces, figures and marks take that of their neighbours.</summary>
public sealed class ScriptAnalyzer(UnicodeDataProvider dataProvider)
{
    readonly UnicodeDataProvider data = dataProvider ?? throw new ArgumentNullException(nameof(dataProvider));

    public ScriptAnalyzer() : this(UnicodeData.Provider)
    {
    }

    public void Analyze(ReadOnlySpan<int> codepoints, UnicodeScript[] result)
    {
        if (result.Length < codepoints.Length) throw new ArgumentException("Result buffer too small", nameof(result));
        for (int i = 0; i < codepoints.Length; i++) result[i] = data.GetScript(codepoints[i]);
        ResolveInheritedScripts(result, codepoints.Length);
    }

    public static void ResolveInheritedScripts(UnicodeScript[] scripts, int length)
    {
        var neighbour = UnicodeScript.Unknown;
        for (int i = 0; i < length; i++) PassOn(ref scripts[i], ref neighbour);
        // What is still open has no script before it: Common, Latin, Common is now Common, Latin,
        // Latin, and this pass makes the first Latin too.
        neighbour = UnicodeScript.Unknown;
        for (int i = length - 1; i >= 0; i--) PassOn(ref scripts[i], ref neighbour);
    }

    static void PassOn(ref UnicodeScript script, ref UnicodeScript neighbour)
    {
        // An Unknown entry also becomes the neighbour, so no script is carried across it.
        if (script is not (UnicodeScript.Common or UnicodeScript.Inherited)) neighbour = script;
        else if (neighbour != UnicodeScript.Unknown) script = neighbour;
    }
}
