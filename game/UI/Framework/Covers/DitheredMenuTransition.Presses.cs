namespace Vantor.UI.Framework;

// What the wipe has laid bare looks ready, though it takes no press before the wipe has gone from everywhere. A press on it counts then.
public sealed partial class DitheredMenuTransition : IPressHandler
{
    /// <summary>As in the wipe's shader.</summary>
    const float FrontWidth = 0.55f;

    readonly List<Graphic> hits = [];

    EarlyPress? early;
    bool isKeyEarly;

    public void OnPointerDown(PointerEvent pointer)
    {
        // Whoever presses again and again began before there was anything to see.
        bool isMeant = pointer is { ClickCount: 1, IsCancelled: false } && IsBare(pointer.Position);
        early = isMeant ? new(pointer.Id, pointer.Position, MeantAt(pointer.Position)) : null;
        pointer.IsCancelled |= early != null;
    }

    public void OnPointerUp(PointerEvent pointer)
    {
        if (Vector2.Distance(pointer.Position, pointer.PressPosition) > pointer.DragThreshold) early = null;
    }

    /// <summary>Whether nothing of the wipe is left at a pixel.</summary>
    public bool IsBare(Vector2 pixel)
    {
        PropertyBlock wipe = runtimeMaterial.Properties;
        float along = Vector2.Dot(pixel / Screen.Size, new Vector2(0.62f, -0.38f)) + 0.38f;
        if (wipe.GetFloat("_Reverse") > 0f) along = 1f - along;
        return wipe.GetFloat("_Phase") == Revealing && wipe.GetFloat("_Progress") * (1f + FrontWidth) >= along + FrontWidth;
    }

    // What a key means is known only once the frame stands round it.
    protected override void OnFrame() => isKeyEarly |= Input.WasTapKeyPressed && IsBare((Vector2)Screen.Size / 2f);

    // Only a control: a tap beside them hurries a show that the player has not seen yet.
    Node? MeantAt(Vector2 pixel)
    {
        Canvases.Raycast(pixel, hits);
        Graphic? hit = hits.Find(static hit => hit.Canvas!.Root.SortingOrder < CanvasOrder.InputBlocker);
        return Pointers.FindHandler<IClickHandler>(hit?.Node);
    }

    void HandOnPress()
    {
        if (early is { Meant: { } meant } press && MeantAt(press.Place) == meant) Pointers.PressAgain(press.Finger, press.Place);
        KeyCursor.LookBelow(isKeyEarly);
        (early, isKeyEarly) = (null, false);
    }

    sealed record EarlyPress(int Finger, Vector2 Place, Node? Meant);
}
