namespace Vantor.Bakery.Stickers;

/// <summary>What one sticker is drawn on: a box round the origin, and the width of the vinyl left standing round the drawing.</summary>
sealed record StickerSheet(string Name, Vector2 Size, float Edge, Vector3 EdgeColor)
{
    const float LongerSide = 512;

    /// <summary>Pixels for each unit of the drawing.</summary>
    public float Scale => LongerSide / Math.Max(Size.X, Size.Y);

    public Int2 Pixels => Int2.Round(Size * Scale);
}
