using Vantor.Rendering;

namespace Vantor.Data;

/// <summary>The surface of a sticker. An authored finish leaves it as its definition has it.</summary>
public readonly record struct StickerFinish(
    string Id, string DisplayName, AnimeCarPaintType Type, float Metallic, float Smoothness, bool Authored, bool Engraved) : IIdentified
{
    public bool AllowsTint(StickerDefinition? sticker) => Engraved || sticker == null || sticker.AllowPlayerTint;
}

/// <summary>The three surfaces that a sticker can have.</summary>
public static class StickerFinishCatalog
{
    static readonly StickerFinish[] Finishes =
    [
        new("vinyl", "Vinyl", AnimeCarPaintType.Gloss, 0, 0.2f, Authored: true, Engraved: false),
        new("chrome", "Chrome", AnimeCarPaintType.Chrome, 1, 0.985f, Authored: false, Engraved: false),
        new("engraved", "Engraved", AnimeCarPaintType.Chrome, 1, 0.985f, Authored: false, Engraved: true),
    ];

    public static IReadOnlyList<StickerFinish> All => Finishes;
    public static StickerFinish Default => Finishes[0];

    public static StickerFinish GetById(string? id) => Ids.Find(Finishes, id, Default);

    /// <summary>Plain vinyl is stored as nothing.</summary>
    public static string StoredId(string? id) => GetById(id) is { Authored: false } finish ? finish.Id : "";
}
