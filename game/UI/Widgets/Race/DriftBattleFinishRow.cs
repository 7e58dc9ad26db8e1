/*
 * Fills one table row from a stretch's result. PlayerWon alone decides the wording and colours;
 * the two scores are printed but not compared here. Set writes every text and colour it governs in
 * both cases, so a row can be filled again without traces of its last result.
 */
using Vantor.Race;
using Vantor.UI.Framework;

namespace Vantor.UI.Widgets;

/// <summary>One stretch in the table after a drift battle.</summary>
public sealed class DriftBattleFinishRow : Component
{
    static readonly Color RivalColor = new(1f, 0.294f, 0.361f);

    [Authored] Text stretchLabel, youPoints, rivalName, rivalPoints, resultLabel;
    [Authored] HologramPlate rowPlate, resultChip;
    [Authored] Color chipFill = MenuStyle.Panel, rowEdge = MenuStyle.Muted;
    [Authored] Color winEdge = new(0.451f, 1f, 0.6f), winFillTop = new(0.055f, 0.204f, 0.145f, 0.9f);

    public void Set(DriftBattleStretchRow row, string rival)
    {
        bool won = row.PlayerWon;
        stretchLabel.Value = $"STRETCH {row.Number}";
        (youPoints.Value, rivalName.Value, rivalPoints.Value) = ($"{row.PlayerPoints}", rival ?? "", $"{row.RivalPoints}");
        (resultLabel.Value, resultLabel.Color) = won ? ("WON", winEdge) : ("LOST", RivalColor);

        rowPlate.SetEdge(won ? winEdge : rowEdge, won ? 0.35f : 0.15f);
        // A lost row gets the same colour at both ends, which makes it flat.
        rowPlate.SetGradient(won ? winFillTop : chipFill, chipFill, 0f);
        // Reads the label's colour, so it must come after the verdict has set it.
        resultChip.SetEdge(resultLabel.Color, 0.5f);
        resultChip.SetGradient(chipFill, chipFill, 0f);
    }
}
