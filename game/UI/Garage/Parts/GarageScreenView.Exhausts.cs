using Vantor.Audio;
using Vantor.Car.Preview;

namespace Vantor.UI.Garage;

// The exhaust menu's detail card, and the sound and finish that hang from it.
public sealed partial class GarageScreenView
{
    ExhaustDefinition? openedExhaust;

    bool IsOpenedExhaustReady => openedExhaust != null && previewedBoltOn is { IsReady: true } part && part.Id == openedExhaust.Id;

    public void FitOpenedExhaust()
    {
        if (openedExhaust != null) SelectBoltOn(BoltOn.Of(openedExhaust));
    }

    public void RefreshExhaustGrid()
    {
        if (IsStaying && Current == GarageView.ExhaustMenu) RefreshView(immediateCamera: false);
    }

    public void SetMuffler(ProceduralEngineAudio.MufflerVariant variant)
    {
        SelectionState.SelectedMufflerForCurrentCar = variant;
        SaveAuthoringIfActive();
        Stage.PreviewEngine?.SetMuffler(variant);
        WorkFlourish.LetHear(Stage.PreviewCar);
    }

    public void SetExhaustFinish(ExhaustFinish finish)
    {
        SelectionState.SelectedExhaustFinishForCurrentCar = finish;
        NotifyCustomizationChanged();
    }

    public void CloseExhaustDetail()
    {
        openedExhaust = null;
        exhaustMenuPanel?.HideDetail();
        if (Current == GarageView.ExhaustMenu) SetShown(partGrid, true);
        DropBoltOnPreview();
        SyncPartDock();
    }

    /// <summary>Where an exhaust stands for this car, as its detail card words it.</summary>
    public (string Status, bool Fitted, bool CanFit) ExhaustStatus(ExhaustDefinition exhaust)
    {
        if (InventoryOwnedCar is not { } car) return IsSelected(exhaust) ? (OnThisCar, true, false) : ("", false, false);
        var part = BoltOn.Of(exhaust);
        var (count, free, _) = part.CopiesFor(car);
        if (part.IsOn(car))
            return (count > 1 ? Counted(LocKey.UiGarageCopiesOnThisCarOwned, "ON THIS CAR · {count} OWNED") : OnThisCar, true, false);
        if (part.IsStock) return (Stock, false, true);
        if (part.IsReady) return (count > 1 ? Counted(LocKey.UiGarageCopiesFree, "{count} OWNED · {free} FREE") : InStorage, false, true);
        if (part.OtherHolder(car) is not { } holder) return (PriceOrLevel(part.Price, part.RequiredLevel), false, false);
        return (count > 1 ? Counted(LocKey.UiGarageCopiesAllInUse, "{count} OWNED · ALL IN USE") : OnCar(holder), false, false);

        string Counted(string key, string english) => LocalizationService.Format(key, english, new { count, free });
    }

    ExhaustDetail DescribeExhaust(ExhaustDefinition exhaust)
    {
        var (status, fitted, canFit) = ExhaustStatus(exhaust);
        var muffler = SelectionState.SelectedMufflerForCurrentCar;
        var finish = GarageCustomizationStore.GetExhaustFinishOf(exhaust, SelectedCar);
        return new ExhaustDetail(
            exhaust.PictureIn(finish), Capitals(exhaust.DisplayName), status, fitted, canFit, ShowRows: fitted || canFit,
            GarageExhaustOptionsPanel.Loudness(muffler), GarageExhaustOptionsPanel.MufflerName(muffler),
            GarageExhaustOptionsPanel.FinishIndex(finish), GarageExhaustOptionsPanel.FinishName(finish));
    }

    void OpenExhaustDetail(ExhaustDefinition exhaust)
    {
        if (Current != GarageView.ExhaustMenu || exhaustMenuPanel == null || exhaust == null) return;
        openedExhaust = exhaust;
        SetShown(partGrid, false);
        exhaustMenuPanel.ShowDetail(DescribeExhaust(exhaust));
        SyncPartDock();
    }

    void SyncExhaustDetail()
    {
        if (openedExhaust == null)
        {
            exhaustMenuPanel?.HideDetail();
            return;
        }
        if (previewedBoltOn?.Id != openedExhaust.Id) TryOnBoltOn(BoltOn.Of(openedExhaust));
        OpenExhaustDetail(openedExhaust);
    }
}
