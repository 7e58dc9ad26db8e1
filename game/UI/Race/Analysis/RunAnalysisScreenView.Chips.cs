/*
 * Puts a numbered chip over each corner on the map and hides those that would crowd. BuildChips
 * fills the pool for the run, RefreshChipFocus decides who goes first, and PlaceChips projects the
 * corners in that order on each tick.
 */
using Vantor.Race;
using Vantor.UI.Widgets;

namespace Vantor.UI.Race;

// The numbers over the corners. Where they would crowd, the one in focus stays, and then the worst.
public sealed partial class RunAnalysisScreenView
{
    const float ChipSpacing = 72f;

    [Authored] UiRect chipLayer;
    [Authored] CornerChip chipTemplate;

    readonly List<CornerChip> chips = [];
    readonly List<Vector2> placed = [];
    int[] order = [];

    int ChipCount => map == null ? 0 : CornerCount;

    void BuildChips()
    {
        while (chips.Count < ChipCount) chips.Add(chipTemplate.Node.Clone(chipLayer.Node).Get<CornerChip>()!);
        for (int i = 0; i < chips.Count; i++)
        {
            // Chips left over from a run with more corners stay in the pool, hidden.
            chips[i].Node.Active = i < ChipCount;
            if (i >= ChipCount) continue;
            RunCornerRecord corner = run.Corners[i];
            chips[i].Bind(i, $"{corner.CornerIndex + 1}", RunLineMeshBuilder.GradeColor(corner.Grade), FocusCorner);
            chips[i].Place(shown: false, dt: float.PositiveInfinity);
        }
    }

    void RefreshChipFocus()
    {
        for (int i = 0; i < ChipCount; i++) chips[i].SetFocus(i == focusRecord, Focused);
        // The focused corner sorts as -1, ahead of the grades in rising order. The entries index
        // both chips and run.Corners, so this must run again after BuildChips.
        order = [.. Enumerable.Range(0, ChipCount).OrderBy(i => i == focusRecord ? -1 : (int)run.Corners[i].Grade)];
    }

    void PlaceChips(float dt)
    {
        placed.Clear();
        foreach (int record in order)
        {
            Vector3 pixel = areaCamera.WorldToScreen(map.ApexInWorld(run.Corners[record]));
            Vector2 place = chipLayer.ScreenToLocal(pixel.XY);
            // A corner behind the camera also projects to a pixel, so its depth is tested too.
            bool shown = pixel.Z > 0f && mapArea.Contains(pixel.XY) && HasRoomAt(place);
            // Only a shown chip moves and claims its place; a hidden one blocks nobody.
            if (shown) placed.Add(chips[record].Position = place);
            chips[record].Place(shown, dt);
        }
    }

    bool HasRoomAt(Vector2 place)
    {
        foreach (Vector2 other in placed)
        {
            if (Vector2.Distance(place, other) < ChipSpacing) return false;
        }
        return true;
    }
}
