using Vantor.UI.Framework;

namespace Vantor.Car.Preview;

/// <summary>
/// The pictures of rims, exhausts, spoilers and fabricated parts. Whoever asks gets the sprite at once; it is empty until this
/// component, which draws one in each frame outside a race, has come to it.
/// </summary>
public sealed class PartPictures : Component
{
    const int LargeSide = 640;
    const string PlainWing = "UI/Garage/spoiler";

    static readonly Dictionary<PartLook, Sprite> Sprites = [];
    static readonly Queue<PartLook> Waiting = [];

    static int lastRequestFrame = -1;

    PartStudio? studio;

    static PartPictures() => GameLoop.Resetting += () =>
    {
        Sprites.Clear();
        Waiting.Clear();
    };

    public static bool IsBusy => Waiting.Count > 0;

    public static Sprite? Of(WheelDefinition wheel, PaintPreset finish, PaintColor color, RimLip lip) =>
        wheel.HasTemplate ? Request(new(wheel)
        {
            RimFinish = finish,
            RimColor = color,
            RimLip = lip.Mode == RimLipMode.Factory ? RimInventory.FactoryLip(wheel) : lip,
        }) : null;

    public static Sprite? Of(ExhaustDefinition exhaust, ExhaustFinish finish) =>
        exhaust.Template != null ? Request(new(exhaust) { ExhaustFinish = finish }) : null;

    /// <param name="car">Whose own wing it is, if it is one.</param>
    public static Sprite? Of(SpoilerDefinition spoiler, CarDefinition? car = null) =>
        spoiler.Template?.Root.FindInChildren<MeshRenderer>() != null
            ? Request(new(spoiler) { Car = spoiler.CarExclusive ? car : null })
            : Assets.Load<Sprite>(PlainWing);

    public static Sprite Of(FabricationPartDefinition part) => Request(new(part));

    /// <summary>
    /// A part's picture in the detail that it needs where it stands alone. Until that is drawn, and for any other picture, the given one.
    /// </summary>
    public static Texture Enlarged(Texture picture)
    {
        foreach ((PartLook part, Sprite sprite) in Sprites)
        {
            if (sprite.Texture != picture) continue;
            PartLook large = part with { Side = LargeSide };
            Texture enlarged = Request(large).Texture;
            return Waiting.Contains(large) ? picture : enlarged;
        }
        return picture;
    }

    protected override void OnLateFrame()
    {
        // The frame in which a whole list appears has enough to do, as have those in which a car is drawn.
        if (IsBusy && (Time.FrameCount == lastRequestFrame || RuntimeCarPreviewService.IsDrawing)) return;
        if (IsBusy && !MenuNavigator.IsGameplayScreen(MenuNavigator.Instance?.CurrentScreen))
        {
            studio ??= new PartStudio(Node);
            if (Waiting.Peek().Part is WheelDefinition && studio.FetchRimCar()) return;
            PartLook part = Waiting.Dequeue();
            studio.Photograph(part, (RenderTexture)Sprites[part].Texture);
            return;
        }
        studio?.Dispose();
        studio = null;
    }

    static Sprite Request(PartLook part)
    {
        if (Sprites.TryGetValue(part, out Sprite? known) && known.Texture.IsAlive()) return known;
        Waiting.Enqueue(part);
        lastRequestFrame = Time.FrameCount;
        return Sprites[part] = new Sprite(new RenderTexture(part.Side, part.Side));
    }
}
