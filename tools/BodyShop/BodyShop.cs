/*
 * Works the garage's panels by simulated taps, drags and typing, so that a car is changed through
 * the screens a player uses. Enter comes first, with the garage already open, as it walks to the
 * menu of body work; after it Pull, Fit and Stick can be chained in any order, since each opens
 * its own panel from that menu and Leave returns to it. Places on the car become pixels through
 * the garage's camera at the moment of a touch, so the camera is brought round before a place is
 * used.
 */
using Vantor.UI.Garage;
using Vantor.UI.Widgets;
using Vantor.Vehicle;

namespace Vantor.Tools;

/// <summary>
/// Works on a car in the garage's own panels, with a finger. Places are in the car's space, in metres: x to its right, z forwards.
/// Every step begins and ends in the menu of body work.
/// </summary>
public sealed class BodyShop(ScriptedPlayer player)
{
    /// <summary>
    /// The sticker sizes are the two ends of the size slider: Stick turns a size between them into
    /// a share from 0 to 1.
    /// </summary>
    const float MoveSeconds = 0.7f, CameraSeconds = 1.6f, SmallestSticker = 0.03f, LargestSticker = 1.2f;
    /// <summary>
    /// An arrow is taken to be 82 pixels long, and the finger grips it at 62% of that, about 51
    /// pixels from its foot.
    /// </summary>
    const float ArrowPixels = 82f, ArrowGrip = 0.62f;
    /// <summary>
    /// Bounds both the search along a row of cards and the turning of the camera.
    /// </summary>
    const int MostSwipes = 8;

    GarageScreenView Garage => player.View<GarageScreenView>();
    CarController_V2 Car => Garage.Stage.PreviewCar;

    public BodyShop Enter()
    {
        Open("CUSTOMIZE", "PAINT");
        player.Wait(CameraSeconds);
        return Open("customButton");
    }

    /// <summary>Pulls one line after another, each by some metres.</summary>
    public BodyShop Pull(params (string Line, Vector3 From, Vector3 Way)[] pulls)
    {
        Open("bodyworkButton");
        foreach ((string line, Vector3 from, Vector3 way) in pulls)
        {
            // Seen gives a pixel even for a place on the far side, where a tap would meet the near
            // side of the car instead.
            Face(from);
            player.TapAt(Seen(from)).Wait(CameraSeconds);
            // Stops before a wrong line is dragged, and tells what the panel shows in its place.
            if (!player.Sees(line)) throw new PlayException($"Not {line} lies at {from}, but {string.Join(" | ", player.Texts.Take(12))}.");
            // An arrow moves along one axis only, so the way is split: (0.1, 0.04, 0) becomes a
            // drag of 0.1 m to the right, then one of 0.04 m up, and none forwards.
            foreach (Vector3 axis in (Vector3[])[Vector3.Right, Vector3.Up, Vector3.Forward])
            {
                float metres = Vector3.Dot(way, axis);
                if (metres != 0f) DragArrow(from, axis, metres);
            }
            Open("DONE");
        }
        return Open("pay").Leave();
    }

    /// <param name="colour">Its place in the panel's row, or none.</param>
    public BodyShop Fit(string part, Vector3 place, bool pair = false, string finish = null, int? colour = null, params (string Field, float Share)[] measures)
    {
        Open("fabricationButton");
        Face(place);
        if (!player.Sees("FOG LAMP") || part is "BOX" or "WEDGE" or "CYLINDER" or "TUBE" or "CONE" or "LOUVERS" or "VENT" or "LENS" or "PLATE")
            Open("SHAPES");
        TapCard(part, "libraryDock");
        player.TapAt(Seen(place)).Wait(MoveSeconds);
        foreach ((string field, float share) in measures)
        {
            // The fields share one slider, so a field has to be chosen before its share is set.
            Open(field);
            SetSlider(Garage.Node.FindDescendant("valueSlider"), share);
        }
        if (finish != null) Open(finish);
        if (colour is { } index) player.Tap(Garage.Node.FindDescendant("editDock").FindAllInChildren<ColourChoice>()[index].Button.Node);
        if (pair) Open("mirrorButton");
        return Open("DONE").Leave();
    }

    /// <param name="size">Its share of the panel.</param>
    /// <param name="turn">In degrees, clockwise.</param>
    /// <param name="colour">Hue and shade in the picker's rows, for stickers that may be coloured.</param>
    public BodyShop Stick(
        string sticker, Vector3 place, float size, float turn = 0f, bool bothSides = false, string text = null, (int Hue, int Shade)? colour = null)
    {
        Open("stickersButton");
        // The sides are tried first: x = 0.8 opens the right view whatever z is, while (0, 0.9,
        // 1.7) is seen from above, because the front view begins beyond z = 1.9.
        string side = Math.Abs(place.X) > 0.55f ? place.X > 0f ? "rightView" : "leftView" : place.Z > 1.9f ? "frontView" : place.Z < -1.9f ? "rearView" : "aboveView";
        Open(side);
        player.Wait(CameraSeconds);
        Open("ADD", "searchField");
        player.Type(sticker).Wait(MoveSeconds);
        // Takes the first visible title that contains the name, in any case, so the name must be
        // full enough to tell it from its neighbours.
        Node title = Garage.Node.FindDescendant("libraryGrid").FindAllInChildren<Text>()
            .Find(text => text.Node.IsActiveInTree && text.Value.Contains(sticker, StringComparison.OrdinalIgnoreCase))?.Node;
        player.Tap(title ?? throw new PlayException($"There is no sticker {sticker}.")).Wait(MoveSeconds).Settle();
        if (text != null)
        {
            player.Tap("textField");
            // Clears up to eight characters, so that the new text does not follow the old.
            for (int i = 0; i < 8; i++) player.Press(Key.Backspace);
            player.Type(text).Frame();
        }
        // A size of 0.3 gives (0.3 - 0.03) / 1.17, a share of about 0.23.
        SetSlider(Garage.Node.FindDescendant("editGroup").FindDescendant("slider"), (size - SmallestSticker) / (LargestSticker - SmallestSticker));
        Grab(Frame.Center, Seen(place));
        if (turn != 0f)
        {
            // The frame has moved with the sticker, so knob and centre are read again. The knob is
            // led round the centre, with the sign turned because the angle is given clockwise.
            Vector2 knob = Box("rotateKnob").Center;
            Grab(knob, Frame.Center + (knob - Frame.Center).Rotated(-turn));
        }
        if (colour is var (hue, shade)) PickColour(hue, shade);
        if (bothSides) Open("bothSidesButton");
        Open("payButton");
        if (player.Popups.IsOpen)
        {
            // The last slab in the popup is taken for its pay button.
            Vector2 pay = player.Popups.Top.Node.FindAllInChildren<Slab>()[^1].Node.Rect().ScreenRect.Center;
            player.TapAt(pay).Wait(MoveSeconds).Settle();
        }
        return Leave();
    }

    Rect Frame => Box("selectionFrame");

    Rect Box(string id) => Garage.Node.FindDescendant(id).Rect().ScreenRect;

    Vector2 Seen(Vector3 place) => Garage.Stage.AreaCamera.WorldToScreen(Car.Node.PointToWorld(place)).XY;

    /// <summary>
    /// Waits and settles after each tap, because the next target may only appear once the panel has
    /// moved.
    /// </summary>
    BodyShop Open(params string[] targets)
    {
        foreach (string target in targets) player.Tap(target).Wait(MoveSeconds).Settle();
        return this;
    }

    BodyShop Leave()
    {
        while (Garage.Current != GarageView.CustomMenu) player.Back().Wait(MoveSeconds).Settle();
        return this;
    }

    /// <summary>
    /// Tries without a swipe first, then after each of up to eight; the exception of the ninth try
    /// is let through to the caller.
    /// </summary>
    void TapCard(string name, string row)
    {
        for (int tries = 0; ; tries++)
        {
            try
            {
                Open(name);
                return;
            }
            catch (PlayException) when (tries < MostSwipes)
            {
                LeadOn(Box(row).Center);
            }
        }
    }

    /// <summary>The finger rests before it lets go of a row, which would glide past what is looked for.</summary>
    void LeadOn(Vector2 from)
    {
        // The row is pulled to the left by 0.4 of the screen's width, so the search only goes
        // onwards, never back.
        Vector2 to = from.WithX(from.X - Screen.Width * 0.4f);
        player.Touch(PointerAction.Down, from).Touch(PointerAction.Move, to).Wait(MoveSeconds).Touch(PointerAction.Up, to);
    }

    void PickColour(int hue, int shade)
    {
        Open("colourButton");
        // TapCard searches in one direction only, so the row has to stand at its start.
        Garage.Node.FindDescendant("colourScroll").Get<ScrollView>().NormalizedPosition = Vector2.Zero;
        TapCard($"Colour-{hue}", "colourScroll");
        Open($"Shade-{shade}", "DONE");
    }

    /// <summary>
    /// Shares 0 to 1 land between 4% and 96% of the slider's width, so neither end is tapped at its
    /// very edge.
    /// </summary>
    void SetSlider(Node slider, float share) =>
        player.TapAt(slider.Rect().ScreenRect.PointAt(new Vector2(float.Lerp(0.04f, 0.96f, share), 0.5f))).Wait(0.2f);

    /// <summary>Swipes beside the car until the camera is on that side of it.</summary>
    void Face(Vector3 place)
    {
        // Zero degrees is ahead of the car and 90 is its right: an arch at x = 0.79, z = 1.23 lies
        // at about 33.
        float wanted = MathF.Atan2(place.X, place.Z) * Maths.Rad2Deg;
        for (int swipe = 0; swipe < MostSwipes; swipe++)
        {
            Vector3 eye = Car.Node.PointToLocal(Garage.Stage.AreaCamera.Node.Position);
            float away = Maths.DeltaAngle(MathF.Atan2(eye.X, eye.Z) * Maths.Rad2Deg, wanted);
            if (Math.Abs(away) < 25f) return;
            // Two pixels for each degree still missing, at most 0.6 of the screen's width. The
            // angle is measured anew after each swipe, and within 25 degrees is near enough.
            float pixels = Maths.Clamp(away * 2f, -0.6f * Screen.Width, 0.6f * Screen.Width);
            player.DragAt(new Vector2(Screen.Width / 2f - pixels / 2f, Screen.Height * 0.74f), new Vector2(pixels, 0f)).Wait(CameraSeconds);
        }
    }

    void DragArrow(Vector3 place, Vector3 axis, float metres)
    {
        // A step of 10 cm is projected and multiplied by ten, which gives the pixels of a metre
        // along the axis close to this place.
        Vector2 foot = Seen(place), perMetre = (Seen(place + axis * 0.1f) - foot) * 10f;
        // The arrow's length in metres, measured against the upward axis: where a metre up covers
        // 200 pixels, 82 pixels are 0.41 m.
        float arrow = ArrowPixels / ((Seen(place + Vector3.Up * 0.1f) - foot).Length() * 10f);
        player.DragAt(foot + perMetre * arrow * ArrowGrip, perMetre * metres).Wait(0.2f);
    }

    void Grab(Vector2 from, Vector2 to)
    {
        Point(PointerAction.Move, from);
        Point(PointerAction.Down, from);
        // The way is split into ten moves, so that the panel sees a drag and not one jump.
        for (int step = 1; step <= 10; step++) Point(PointerAction.Move, Vector2.Lerp(from, to, step / 10f));
        Point(PointerAction.Up, to);
        player.Wait(0.4f).Settle();
    }

    /// <summary>
    /// Each event gets a frame of its own, so that it is handled before the next one is sent.
    /// </summary>
    void Point(PointerAction action, Vector2 pixel)
    {
        Input.SendPointer(new PointerInput(Input.MouseId, action, pixel));
        player.Frame();
    }
}
