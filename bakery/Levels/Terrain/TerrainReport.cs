using System.Globalization;

namespace Vantor.Bakery.Levels;

/// <summary>What the terrain mesher met while it built a sector, for the level's author.</summary>
public sealed class TerrainReport
{
    const int FoldReportLimit = 2000, CapReportLimit = 4000;

    /// <summary>Ground cells that lie folded over their neighbours, and where.</summary>
    public int Folds { get; private set; }
    public string FoldReport { get; private set; } = "";

    /// <summary>What became of the inside of each sharp corner.</summary>
    public string CapReport { get; private set; } = "";

    /// <summary>Metres of bed edge that had to be pulled inside the ground.</summary>
    public float BedClamped { get; internal set; }

    /// <summary>Rows that bed outlines crossed more than twice.</summary>
    public int BedDropped { get; internal set; }

    public int LakeTriangles { get; internal set; }
    public int HiddenCells { get; internal set; }

    /// <summary>Lake cells whose ground lies so close to the water that the two flicker.</summary>
    public int FlatCells { get; internal set; }

    internal void AddFold(float along, float length, int sideIndex, int column)
    {
        Folds++;
        if (FoldReport.Length >= FoldReportLimit) return;
        FoldReport += string.Format(CultureInfo.InvariantCulture, "{0:0.0}/{1:0.00} s{2} c{3}; ", along, length, sideIndex, column);
    }

    internal void AddCap(float entry, string outcome)
    {
        if (CapReport.Length < CapReportLimit) CapReport += $"corner {entry:0}: {outcome}; ";
    }
}
