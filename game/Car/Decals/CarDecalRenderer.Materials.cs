/*
 * Builds and updates the material that each sticker is drawn with. CreateMaterial copies a shared
 * template and takes over the light and wear of the car's paint. ApplyMaterial then sets artwork,
 * tint and engraving size, and ends with the finish. RefreshLighting repeats the paint and finish
 * steps on the stickers already there, without touching their artwork.
 */
using Vantor.Car.Look;
using Vantor.Rendering;

namespace Vantor.Car.Decals;

// What a sticker is made of, under the light and the dirt of the paint that it lies on.
public sealed partial class CarDecalRenderer
{
    /// <summary>Over the paint and under the gaps between panels, so that a sticker runs across a seam. Each layer takes the next.</summary>
    const int FirstQueue = 2850;

    /// <summary>Just over the glass.</summary>
    const int FirstQueueOnGlass = 2961;

    static readonly ShaderId MainTex = "_MainTex", Tint = "_Color", Cutoff = "_Cutoff", Metallic = "_Metallic", Smoothness = "_Smoothness";
    static readonly ShaderId PaintType = "_PaintType", EngraveTexel = "_EngraveTexel";
    static readonly ShaderId Chrome = "_PAINTTYPE_CHROME", Engraved = "_STICKER_ENGRAVED";

    /// <summary>What the paint's shader knows of light and wear.</summary>
    static readonly ShaderId[] Lighting =
    [
        "_FakeHeadlightBounceStrength", "_DirtTop", "_ScratchesTop", "_RustTop", "_WearPatternSeed",
        "_DirtBySide", "_ScratchesBySide", "_RustBySide", "_WearToCar0", "_WearToCar1", "_WearToCar2", "_WearCarSize",
    ];
    /// <summary>
    /// Apart from the list above because these are read as textures, not as vectors.
    /// </summary>
    static readonly ShaderId[] LightingTextures = ["_WearMask", "_WearDetail"];

    Material _template;

    Material? Template
    {
        // Made at first use and kept. A missing shader is not remembered: each call logs again and
        // gives null, and then CreateMaterial gives null as well.
        get
        {
            if (_template != null) return _template;
            if (Shader.Find("Vantor/Vehicle/DecalLite") is { } shader)
                return _template = new Material(shader) { Name = "CarDecal (template)" };
            Log.Error("[CarDecalRenderer] Shader Vantor/Vehicle/DecalLite was not found.");
            return null;
        }
    }

    /// <summary>Takes over the paint's wear and light after either has changed.</summary>
    public void RefreshLighting()
    {
        if (Count == 0) return;
        // Looked up once for all stickers, since it walks through the car's renderers.
        Material? body = FindBodyMaterial();
        for (int i = 0; i < Count; i++)
        {
            CopyBodyLighting(body, _instances[i].Material);
            // The finish follows the copy, so that its closing SyncKeywords runs on a material
            // that already has the new wear values.
            ApplyStickerFinish(ContentRegistry.GetStickerById(placements[i].StickerId), placements[i], _instances[i].Material);
        }
    }

    public static void CopyBodyLighting(Material? body, Material? sticker)
    {
        if (body == null || sticker == null) return;
        foreach (var property in Lighting)
        {
            // A property that either shader lacks is passed over, and the sticker keeps its own
            // value.
            if (body.Has(property) && sticker.Has(property)) sticker.Properties.Set(property, body.Properties.GetVector(property));
        }
        foreach (var property in LightingTextures)
        {
            if (body.Has(property) && sticker.Has(property)) sticker.Properties.Set(property, body.Properties.GetTexture(property));
        }
    }

    public static void ApplyStickerFinish(StickerDefinition? sticker, DecalPlacement placement, Material? material)
    {
        if (material == null) return;
        var finish = StickerFinishCatalog.GetById(placement.Finish);
        // An authored finish lets the sticker's own numbers win and falls back on the finish when
        // there is no sticker. Other finishes ignore the sticker's numbers.
        var (metallic, smoothness) = finish.Authored
            ? (sticker?.metallic ?? finish.Metallic, sticker?.smoothness ?? finish.Smoothness)
            : (finish.Metallic, finish.Smoothness);
        material.Properties.Set(Metallic, metallic);
        material.Properties.Set(Smoothness, smoothness);
        material.Properties.Set(PaintType, (float)finish.Type);
        // Both keywords are set on or off at every call, so a sticker that changes from chrome to
        // another finish loses the chrome one.
        material.SetKeyword(Chrome, finish.Type == AnimeCarPaintType.Chrome);
        material.SetKeyword(Engraved, finish.Engraved);
        VehicleLiteMaterials.SyncKeywords(material);
    }

    /// <summary>
    /// Layer 3 gives 2853 on paint and 2964 on other surfaces. Paint stays below the first glass
    /// queue up to layer 110, which gives 2960.
    /// </summary>
    int QueueOf(DecalPlacement placement, int layer) =>
        (IsPaintSurface(placement.SurfaceIndex) ? FirstQueue : FirstQueueOnGlass) + layer;

    Material? FindBodyMaterial() => Node.FindAllInChildren<Renderer>()
        .SelectMany(renderer => renderer.Materials).FirstOrDefault(CarVisualCustomizationApplicator.IsBodyColorMaterial);

    Material? CreateMaterial()
    {
        var material = Template?.Copy();
        CopyBodyLighting(FindBodyMaterial(), material);
        return material;
    }

    void ApplyMaterial(DecalPlacement placement, Instance instance)
    {
        if (instance.Material is not { } material) return;
        var sticker = ContentRegistry.GetStickerById(placement.StickerId);
        // An unknown sticker, or one without a texture, is drawn with plain white artwork.
        Texture artwork = (sticker?.IsText == true ? TextOf(sticker, placement, instance) : sticker?.Texture) ?? Texture.White;
        Color tint = StickerFinishCatalog.GetById(placement.Finish).AllowsTint(sticker) ? placement.Tint : Color.White;
        // Multiplied channel by channel, alpha included: 0.5 from the placement and 0.8 from the
        // sticker give 0.4. If the finish allows no tint, the sticker's own colour is all that
        // remains.
        if (sticker != null) tint = new Color(tint.R * sticker.tint.R, tint.G * sticker.tint.G, tint.B * sticker.tint.B, tint.A * sticker.tint.A);
        material.Properties.Set(MainTex, artwork);
        material.Properties.Set(Tint, tint);
        material.Properties.Set(Cutoff, AlphaCutoff);
        // At least 1 each way, so that the divisions below stay finite. Artwork of 512 by 256
        // gives (1/512, 1/256, 512, 256).
        var size = new Vector2(artwork.Width < 2 ? 1 : artwork.Width, artwork.Height < 2 ? 1 : artwork.Height);
        material.Properties.Set(EngraveTexel, new Vector4(1 / size.X, 1 / size.Y, size.X, size.Y));
        ApplyStickerFinish(sticker, placement, material);
    }

    /// <summary>Drawn again only when the text has changed.</summary>
    static Texture TextOf(StickerDefinition sticker, DecalPlacement placement, Instance instance)
    {
        // The line break keeps id and text apart. Tint and finish are not in the key because the
        // material carries them.
        string key = $"{sticker.Id}\n{placement.Text}";
        if (instance.TextTexture != null && instance.TextKey == key) return instance.TextTexture;
        // The instance owns its text texture, so the old one goes before its reference is
        // overwritten.
        instance.TextTexture?.Destroy();
        (instance.TextTexture, instance.TextKey) = (TextStickerArtwork.Create(sticker, placement.Text), key);
        return instance.TextTexture;
    }
}
