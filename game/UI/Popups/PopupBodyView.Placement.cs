namespace Vantor.UI.Popups;

public sealed partial class PopupBodyView
{
    const float EdgeMargin = 24f, AnchorGap = 24f, FingerGap = 40f;

    /// <summary>Keeps something of this half size between two limits, or in their middle when it does not fit.</summary>
    public static float ClampCentre(float centre, float min, float max, float halfExtent) =>
        min + halfExtent > max - halfExtent ? (min + max) / 2f : Math.Clamp(centre, min + halfExtent, max - halfExtent);

    public void PlaceNear(UiRect anchor, UiRect host)
    {
        if (!anchor.IsAlive() || host == null) return;
        Rect box = anchor.BoundsIn(host);
        PlaceAround(box.Center.X, box.YMin, box.YMax, host, AnchorGap);
    }

    public void PlaceAt(Vector2 pixel, UiRect host)
    {
        Vector2 point = host.ScreenToLocal(pixel);
        PlaceAround(point.X, point.Y, point.Y, host, FingerGap);
    }

    /// <summary>Above the span if there is room, else below it.</summary>
    public void PlaceAround(float x, float bottomY, float topY, UiRect host, float gap)
    {
        Rect room = host.Local.Grown(-EdgeMargin);
        Vector2 half = panel.Size / 2f;
        float y = topY + gap + panel.Height <= room.YMax ? topY + gap + half.Y : bottomY - gap - half.Y;
        panel.Position = new Vector2(ClampCentre(x, room.XMin, room.XMax, half.X), ClampCentre(y, room.YMin, room.YMax, half.Y));
    }
}
