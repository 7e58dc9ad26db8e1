/*
 * Holds where a stage lies on its track and the names it goes by. The codes are set from outside,
 * by the track's EnsureStageCodes; until then DisplayName and Code both fall back to the id.
 */
namespace Vantor.Data;

/// <summary>One raceable section of a track.</summary>
public sealed class TrackStageDefinition
{
    public string id;
    public string displayName;
    public int startControlPointIndex;
    public int endControlPointIndex;
    public bool reversedByDefault;
    public int centerlineStart = -1;    // indices into the track's centre line; -1 until baked
    public int centerlineEnd = -1;

    string code;
    string shortCode;

    public string DisplayName => code.OrIfEmpty(id);
    public string AuthoredName => displayName.OrIfBlank(id);
    public string Code => shortCode.OrIfEmpty(DisplayName);

    public string Id => id;
    public int StartControlPointIndex => startControlPointIndex;
    public int EndControlPointIndex => endControlPointIndex;
    public bool ReversedByDefault => reversedByDefault;
    public int CenterlineStart => centerlineStart;
    public int CenterlineEnd => centerlineEnd;

    /// <summary>
    /// For the second stage of a track with the short name X, full is "X S2" and bare is "S2".
    /// </summary>
    public void SetCode(string full, string bare) => (code, shortCode) = (full, bare);
}
