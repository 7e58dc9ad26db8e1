namespace Vantor.Track;

/// <summary>Where each of a gate's wordings stands in the label picture. Row 0 is at its top.</summary>
public static class HologramLabelAtlas
{
    public const int Columns = 4, Rows = 32, MaxLapNumber = 9;
    public const int StartIndex = 0, FinishIndex = 1, FinalLapIndex = 2, LapFallbackIndex = 3, LapBaseIndex = 4;

    public static int LapIndex(int lap, int total) => lap is >= 1 and <= MaxLapNumber && total is >= 1 and <= MaxLapNumber
        ? LapBaseIndex + (total - 1) * MaxLapNumber + lap - 1
        : LapFallbackIndex;

    /// <summary>Left, bottom, width and height, in shares of the picture.</summary>
    public static Vector4 GetRect(HologramGateState state, int currentLap, int totalLaps) => RectOf(state switch
    {
        HologramGateState.Finish => FinishIndex,
        HologramGateState.FinalLap => FinalLapIndex,
        HologramGateState.Lap => LapIndex(currentLap, totalLaps),
        _ => StartIndex,
    });

    public static Vector4 RectOf(int index)
    {
        (int row, int column) = Math.DivRem(index, Columns);
        return new Vector4((float)column / Columns, 1f - (row + 1f) / Rows, 1f / Columns, 1f / Rows);
    }
}
