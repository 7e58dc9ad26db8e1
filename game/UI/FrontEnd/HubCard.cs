using Vantor.Car.Preview;
using Vantor.UI.Widgets;

namespace Vantor.UI.FrontEnd;

/// <summary>
/// A hub's large card. While it only looks in from the side, its name moves into the part that is seen, and what is written on its
/// picture fades.
/// </summary>
public sealed class HubCard : Component
{
    const float CentredWithin = 160f, AsideFrom = 480f;

    [Authored] Graphic picture, overlay;
    [Authored] RowLayout[] captions = [];
    [Authored] OpacityGroup details;
    [Authored] Image car;
    [Authored] Graphic carShadow;

    protected override int Order => HookOrder.Presentation;

    UiRect Row => field ??= (Node.FindInParents<HorizontalCarousel>()?.Node ?? Node).Rect();

    /// <summary>Stands a car before the picture, as soon as its photo has been taken.</summary>
    public void ShowCar(CarPreviewRequest request, List<CarPreviewHandle> leases)
    {
        carShadow.Node.Active = false;
        CarPreviewCards.BindImage(car, request, leases, landed: () => carShadow.Node.Active = true);
    }

    protected override void OnLateFrame()
    {
        float offset = picture.Rect.BoundsIn(Row).Center.X - Row.Local.Center.X;
        float aside = Maths.Clamp01((Math.Abs(offset) - CentredWithin) / (AsideFrom - CentredWithin));
        var alignment = new Vector2(0.5f - 0.5f * aside * Math.Sign(offset), 0.5f);
        foreach (RowLayout caption in captions) caption.Alignment = alignment;
        details.Alpha = 1f - aside;
        overlay.Tint = picture.Tint;
        if (carShadow.Node.Active) CarPreviewTexturePresenter.For(car)!.SetColor(picture.Tint);
    }
}
