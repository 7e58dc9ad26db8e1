/*
 * Fills one ticker page with a fan of rewards or a car's photograph, and sizes the panel and
 * layout to match. Each Present goes through Begin, which clears the old page and puts the
 * showcase back in its home place, then adds the content and measures it. A car's picture may
 * arrive later, so its callback presents and measures again, and carVersion keeps an outdated
 * answer off a newer page.
 */
using Vantor.Car.Preview;
using Vantor.UI.Framework;

namespace Vantor.UI.Stores;

/// <summary>A page of the main menu's ticker: a title, and the rewards or the car that it is about.</summary>
public sealed class ClubStoreOfferPreview : Component
{
    [Authored] UiRect panel;
    [Authored] Text title;
    [Authored] ClubStoreDealShowcase items;
    [Authored] LayoutSize layout;
    [Authored] float sidePadding = 20f, pageInset = 56f;
    [Authored] Rect carCrop = new(0.055f, 0.315f, 0.835f, 0.385f);
    [Authored] float carHeightScale = 1.38f;
    [Authored] Vector2 carOffset = new(-50f, -24f);
    [Authored] float fanScale = 1.25f, fanWidth = 330f;
    [Authored] Vector2 fanCentre = new(-50f, -8f);

    /// <summary>
    /// The showcase's authored placement, taken once before anything moves it.
    /// </summary>
    Placement? home;
    CarPreviewHandle? carHandle;
    int carVersion;
    float lastPageWidth;

    public float PageWidth => layout.Preferred.X;
    public float PanelWidth => panel.Width;
    public string OfferName => title.Value;

    public void Present(StoreTeaserPage page, float pageWidth)
    {
        // Deals keep the home placement; only the other reward pages use the fan's.
        if (page.Kind == StoreTeaserKind.Deal)
        {
            Present(page.Deal.Offer, pageWidth);
            return;
        }
        Begin(page.Title, pageWidth);
        if (page.Kind == StoreTeaserKind.DailyCar) PresentCar(page.Car, page.Title);
        else
        {
            PlaceFan();
            items.Present(page.Visuals ?? []);
        }
        // A car still on its way has no width yet, so the panel holds just its padding until the
        // callback measures again.
        Measure();
    }

    public void Present(ClubOffer offer, float pageWidth)
    {
        Begin((offer?.DisplayName).OrIfBlank(offer?.Id), pageWidth);
        items.Present(offer);
        Measure();
    }

    public void Clear()
    {
        ReleaseCar();
        items.Clear();
    }

    protected override void OnDestroy() => ReleaseCar();

    void Begin(string? name, float pageWidth)
    {
        Clear();
        (title.Value, lastPageWidth) = (name?.ToUpperInvariant() ?? "", pageWidth);
        UiRect rect = items.Node.Rect();
        // Later calls must not overwrite it, since PlaceFan may have moved the showcase by then.
        home ??= new Placement(rect.AnchorMin, rect.AnchorMax, rect.Pivot, rect.Position, rect.SizeOffset, 1f);
        home.Value.Apply(rect);
    }

    void PlaceFan()
    {
        var (foot, rest) = (new Vector2(0.5f, 0f), home!.Value);
        var position = new Vector2(fanCentre.X, rest.Position.Y + fanCentre.Y);
        // Anchors and pivot share the bottom centre, so the scale makes the fan grow upwards from
        // its foot.
        new Placement(foot, foot, foot, position, rest.Size.WithX(fanWidth), fanScale).Apply(items.Node.Rect());
    }

    void Measure()
    {
        float content = items.MeasuredWidth + 2f * sidePadding;
        // Content 400 wide with padding of 20 wants 440; on a page of 500 with insets of 56 it is
        // held to 388. A page width of 0 sets no limit.
        if (lastPageWidth > 0f) content = MathF.Min(content, lastPageWidth - 2f * pageInset);
        panel.Width = content;
        // The layout takes the full page even when the panel is narrower, so pages keep an even
        // step.
        layout.Minimum = layout.Minimum.WithX(MathF.Max(lastPageWidth, content));
        layout.Preferred = layout.Preferred.WithX(layout.Minimum.X);
        layout.Flexible = layout.Flexible.WithX(0f);
    }

    void PresentCar(CarPreviewRequest request, string name)
    {
        int version = carVersion, asked = Time.FrameCount;
        carHandle = RuntimeCarPreviewService.Acquire(request, texture =>
        {
            // Another page may have been shown, or this one cleared, since the request was made.
            if (version != carVersion || texture == null) return;
            // The crop is in shares of the texture, so the aspect comes from its pixels: a square
            // texture gives 0.835 / 0.385, about 2.17.
            float height = carCrop.Height * texture.Height, aspect = height > 0f ? carCrop.Width * texture.Width / height : 2f;
            items.PresentPicture(ClubRewardVisual.ForPicture(texture, carCrop, name, WheelSpinPrizeKind.Car), aspect, carHeightScale, carOffset);
            Measure();
            // A picture that comes within a frame of the request appears at once; only a later one
            // fades in.
            if (Time.FrameCount > asked + 1) StartRoutine(MenuMotion.Appear(items.Node.GetOrAdd<OpacityGroup>()));
        });
    }

    void ReleaseCar()
    {
        // Raised even when no handle is held, so that callbacks from earlier requests are ignored.
        carVersion++;
        carHandle?.Release();
        carHandle = null;
    }

    readonly record struct Placement(Vector2 AnchorMin, Vector2 AnchorMax, Vector2 Pivot, Vector2 Position, Vector2 Size, float Scale)
    {
        public void Apply(UiRect rect)
        {
            (rect.Pivot, rect.Node.LocalScale) = (Pivot, new Vector3(Scale));
            rect.Set(AnchorMin, AnchorMax, Position, Size);
        }
    }
}
