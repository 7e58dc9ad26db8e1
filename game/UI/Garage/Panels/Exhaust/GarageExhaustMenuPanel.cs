using Vantor.UI.Animation;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

public readonly record struct ExhaustDetail(
    Sprite? Art, string Name, string Status, bool Fitted, bool CanFit, bool ShowRows, int Loudness, string SoundName, int FinishIndex,
    string FinishName);

/// <summary>The style tabs over the grid of exhausts, and the card of the exhaust that is opened.</summary>
public sealed class GarageExhaustMenuPanel : GaragePanel
{
    [Authored] Button fitButton, soundRow, finishRow;
    [Authored] ShownFade detailRoot, tabRow;
    [Authored] Node fitCheck, statusTag;
    [Authored] PartDetailDock detailDock;
    [Authored] Image detailArt, finishSample;
    [Authored] Text detailName, detailStatus, fitLabel, soundValue, finishValue;
    [Authored] Graphic[] soundBars = [];
    [Authored] Sprite[] finishSamples = [];
    [Authored] Color barLitColor = new(0.35f, 0.85f, 1f), barDimColor = new(0.35f, 0.85f, 1f, 0.25f);

    // The first tab shows every exhaust; the styles follow in their order.
    [Authored] CatalogTab[] tabs = [];
    [Authored(Optional = true)] VerticalCardGrid partGrid;
    [Authored] float tabBand = 110f;

    int openTab;

    public bool DetailShown => detailRoot is { IsShown: true };

    /// <summary>What the grid must leave free at its top for the tabs.</summary>
    public float TabBand => tabs.Length > 0 ? tabBand : 0f;

    public bool Shows(ExhaustDefinition exhaust) => exhaust != null && (openTab == 0 || (int)exhaust.Style == openTab - 1);

    public void ShowDetail(in ExhaustDetail detail)
    {
        detailArt.ShowSprite(detail.Art);
        (detailName.Value, detailStatus.Value, statusTag.Active) = (detail.Name, detail.Status, detail.Status != "");
        SetShown(fitButton, detail.Fitted || detail.CanFit);
        fitLabel.Value = detail.Fitted
            ? LocalizationService.Get(LocKey.UiGarageTireOnCar, "ON CAR")
            : LocalizationService.Get(LocKey.UiGarageRimFit, "FIT");
        (fitCheck.Active, fitButton.Interactable) = (detail.Fitted, !detail.Fitted);
        detailDock.ShowRows(detail.ShowRows);
        for (int i = 0; i < soundBars.Length; i++) soundBars[i].Tint = i < detail.Loudness ? barLitColor : barDimColor;
        (soundValue.Value, finishValue.Value) = (detail.SoundName, detail.FinishName);
        finishSample.Sprite = finishSamples[detail.FinishIndex];
        ShowCard(true);
    }

    public void HideDetail() => ShowCard(false);

    // The grid's height follows its rows, and the tabs ride on its top.
    protected override void OnLateFrame()
    {
        if (partGrid?.Node.Rect() is { } grid) tabRow.Node.Rect().Position = grid.Position + Vector2.UnitY * grid.Height;
    }

    protected override void OnBind()
    {
        Wire(fitButton, Garage.FitOpenedExhaust);
        Wire(soundRow, Garage.OpenMuffler);
        Wire(finishRow, Garage.OpenExhaustFinish);
        foreach (var (index, tab) in tabs.Index()) Wire(tab.Button, () => OpenTab(index));
    }

    protected override void OnEnter()
    {
        PaintTabs();
        OnLateFrame();
    }

    // The grid is listed before this panel has come in again, so the tab is put back on the way out.
    protected override void OnExit() => openTab = 0;

    void ShowCard(bool shown)
    {
        SetShown(detailRoot, shown);
        SetShown(tabRow, !shown);
    }

    void OpenTab(int index)
    {
        if (index == openTab) return;
        openTab = index;
        PaintTabs();
        Garage.RefreshExhaustGrid();
    }

    void PaintTabs()
    {
        foreach (var (index, tab) in tabs.Index()) tab.SetSelected(index == openTab);
    }
}
