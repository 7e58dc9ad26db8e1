/*
 * Lets the player try light animations and colours on one end of the car, keeping owned picks at
 * once and sending the rest to a checkout. A tap reaches ApplyPick, which stores the pick or
 * previews it on the stage, and Sync redraws cards, swatches and bill. Pay opens the purchase
 * popup, or skips it for a locked animation, and CompletePay charges, grants and stores. The
 * picked ids and end are shared by nearly all of this, and OnEnter sets them.
 */
using Vantor.Car;
using Vantor.Car.Effects;
using Vantor.UI.Popups;
using Vantor.UI.Widgets;

namespace Vantor.UI.Garage;

/// <summary>The animation and colour of the lights at one end. A car buys an animation once, for both ends; colours are free.</summary>
public sealed class GarageLightWeavePanel : TryOnPanel
{
    [Authored] ScrollView animationScroll;
    [Authored] PartGridCard[] animationCells = [];
    [Authored] ColourChoice[] swatches = [];
    [Authored] Sprite stockIcon;
    [Authored] Color lockedIcon = new(0.47f, 0.5f, 0.54f);

    (string Id, string Name, Sprite Icon)[] animations;
    PaintColor[] ledPalette;
    string pickedAnimation, pickedColor;
    CarLightLocation end;

    OwnedCarData? BilledCar => Garage.InventoryOwnedCar;
    LightWeaveSelection Saved => SelectionState.SelectedLightWeaveForCurrentCar.For(end);
    LightWeaveSelection Picked => new(pickedAnimation, pickedColor);
    /// <summary>
    /// Stock is turned into StockId, the id that Owns, Locked and StateOf test for.
    /// </summary>
    string OnCarAnimation => Saved.IsStock ? LightWeaveSelection.StockId : Saved.AnimationId;
    string OnCarColor => Saved.ColorId.OrIfBlank(LightWeaveLibrary.DefaultColor(headlights: end == CarLightLocation.Front));
    int SilverPrice => LightWeaveStyles.Price(pickedAnimation);
    /// <summary>
    /// A locked pick is billed as a level skip, any other in silver. CompletePay makes the same
    /// split when it charges, so the two must change together.
    /// </summary>
    GarageBill Bill => Locked(pickedAnimation) ? GarageBill.Skip(SilverPrice) : GarageBill.Silver(SilverPrice, CurrencyFlow.LightWeave);

    protected override void OnBind()
    {
        base.OnBind();
        foreach (var (index, cell) in animationCells.Index()) Wire(cell.Button, () => ApplyPick(animations[index].Id, pickedColor));
        foreach (var (index, swatch) in swatches.Index()) Wire(swatch.Button, () => ApplyPick(pickedAnimation, ledPalette[index].Id));
        // IconOf has the drawn textures destroyed on unbinding, so the list that refers to them is
        // dropped too, and the null makes OnEnter build it anew.
        WhenUnbound(() => animations = null!);
    }

    protected override void OnEnter()
    {
        if (animations == null) ListOptions();
        // Read before Cancel, because Saved, and so the pick that Cancel restores, depends on the
        // end.
        end = Garage.LightWeaveEnd;
        animationScroll.Stop();
        animationScroll.Content.Position = animationScroll.Content.Position with { X = 0f };
        Cancel();
    }

    protected override void Cancel()
    {
        EndPreview();
        (pickedAnimation, pickedColor) = (OnCarAnimation, OnCarColor);
        Sync();
    }

    protected override void Pay()
    {
        if (BilledCar is not { } car || Owns(pickedAnimation)) return;
        // A locked animation is paid for in gold without the popup. The 0 is gold approved to
        // cover missing silver, which that branch does not use.
        if (Locked(pickedAnimation))
        {
            CompletePay(0);
            return;
        }
        // The popup calls back later, when the pick may have moved on. The values are kept here so
        // revalidate can compare them with the live ones.
        var (id, seen) = (pickedAnimation, Picked);
        PurchasePopup.Show(new PurchaseOffer(
            LocalizationService.Get(LocKey.UiGarageCategoryLights, "LIGHTS"), animations.First(animation => animation.Id == id).Name,
            SilverPrice, () => CompletePay(0), PurchaseCurrency.Silver, currentPrice: () => LightWeaveStyles.Price(id),
            revalidate: () => Active && BilledCar == car && Picked.SameAs(seen) && !Owns(id) && !Locked(id),
            coverFlow: CurrencyFlow.LightWeave, confirmedWithCover: (_, gold) => CompletePay(gold)));
    }

    static bool Locked(string id) =>
        id != LightWeaveSelection.StockId && !ContentLocks.IsUnlocked(ContentLocks.RequiredLevelForLightWeave(id));

    /// <summary>
    /// With no car to bill, an unlocked animation counts as owned, so ApplyPick stores it without a
    /// checkout.
    /// </summary>
    bool Owns(string id) => id == LightWeaveSelection.StockId || (BilledCar is { } car ? LightWeaveStyles.Owns(car, id) : !Locked(id));

    void ListOptions()
    {
        ledPalette = LightWeaveOptions.LedPalette();
        animations = [.. LightWeaveOptions.Animations().Select(option => (option.Id, option.Name, IconOf(option.Bits)))];
        // Spare cells are hidden. Were there more animations than cells, Zip would leave the extra
        // ones without a card.
        foreach (var (index, cell) in animationCells.Index()) cell.Node.Active = index < animations.Length;
        foreach (var (animation, cell) in animations.Zip(animationCells)) cell.SetDetails(null, animation.Name);
    }

    Sprite IconOf(LightWeaveBitAnimation? bits)
    {
        if (bits == null) return stockIcon;
        Sprite icon = LightWeaveOptions.Draw(bits);
        // This texture is drawn at run time and must be released on unbinding; stockIcon is an
        // authored asset and returns before this.
        WhenUnbound(icon.Texture.Destroy);
        return icon;
    }

    /// <summary>
    /// Also runs for a change of colour alone: with an owned animation the colour is saved at once,
    /// with an unowned one it stays part of the preview.
    /// </summary>
    void ApplyPick(string animationId, string colorId)
    {
        (pickedAnimation, pickedColor, previewing) = (animationId, colorId, !Owns(animationId));
        if (previewing) Stage.PreviewLightWeave(SelectionState.SelectedLightWeaveForCurrentCar.With(end, Picked));
        else Store();
        Sync();
    }

    void Store()
    {
        previewing = false;
        SelectionState.SetLightWeave(SelectionState.SelectedCar, end, Picked);
        Garage.NotifyCustomizationChanged();
    }

    void CompletePay(int approvedGold)
    {
        // Asked again because the car or the pick may have changed while the popup was open.
        if (BilledCar is not { } car || Owns(pickedAnimation)) return;
        bool bought = SaveCoordinator.Transact(SaveReason.PaidCustomization, () =>
        {
            bool paid = Locked(pickedAnimation)
                ? ClubEconomy.TrySpendGold(ContentLocks.SkipGold(SilverPrice), CurrencyFlow.LevelSkip, "lightweave " + pickedAnimation)
                : SilverCover.TrySpend(SilverPrice, CurrencyFlow.LightWeave, pickedAnimation, approvedGold);
            if (!paid) return false;
            // Reached only after payment. Store then saves the pick and clears previewing, so the
            // Sync below no longer shows a checkout.
            LightWeaveStyles.Grant(car, pickedAnimation);
            Store();
            return true;
        });
        AnswerPayment(bought);
        Sync();
    }

    void Sync()
    {
        // An unknown colour id falls back to the first palette entry, so the palette must not be
        // empty.
        Color light = ledPalette.FirstOrDefault(color => color.Id == pickedColor, ledPalette[0]).Color;
        foreach (var ((id, _, icon), cell) in animations.Zip(animationCells))
        {
            PartGridCard.State state = StateOf(id);
            bool locked = state == PartGridCard.State.Locked;
            string detail = locked
                ? ContentLocks.Label(ContentLocks.RequiredLevelForLightWeave(id))
                : CurrencyIcons.Silver(LightWeaveStyles.Price(id));
            cell.SetPart(state, detail, picked: previewing && id == pickedAnimation, copies: 0);
            cell.SetAccent(icon, locked ? lockedIcon : light);
        }
        ColourChoice.Show(swatches, ledPalette, pickedColor, OnCarColor);
        // Without a car to bill, a preview still gets its tag but no bill.
        ShowCheckout(previewing, previewing && BilledCar != null ? Bill : null);
    }

    PartGridCard.State StateOf(string id)
    {
        // During a preview the car's own animation loses its mark and falls through: a bought one
        // reads Owned, stock reads None.
        if (id == OnCarAnimation && !previewing) return PartGridCard.State.OnCar;
        if (id == LightWeaveSelection.StockId) return PartGridCard.State.None;
        return Owns(id) ? PartGridCard.State.Owned : Locked(id) ? PartGridCard.State.Locked : PartGridCard.State.Price;
    }
}
