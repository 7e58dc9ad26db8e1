/*
 * Describes a rim for the shop and for fitting: its category, price, model and factory paint. The
 * stored finish and colour ids are turned into presets and colours through the rim catalogs on
 * each read. The lip has its own pair of ids, which count just when the rim is painted in two
 * tones.
 */
using Vantor.Car.Preview;

namespace Vantor.Data;

/// <summary>One rim model, with its place in the shop and its factory finish.</summary>
public sealed class WheelDefinition : Asset, IIdentified
{
    public string id;
    public string displayName;
    public string template;    // a path, so that listing the rims loads no meshes
    public Sprite previewImage;
    public RimCategory category;
    public string description;
    public int price = 48000;
    public bool rotatingStockEligible = true;
    public int unlockRequirement;
    public bool exclusive;
    public bool v9MetadataImported;    // the category can be trusted
    public string defaultRimFinishId = "chrome";
    public string defaultRimColorId = "pc-0-0";
    public bool twoTonePaint;
    public string defaultRimLipColorId = "";
    public string defaultRimLipFinishId = "";    // empty: as the face

    public new string Id => id.OrIfBlank(Name);
    public string DisplayName => ContentLocalization.Field(this, "wheel", "displayName", displayName);
    public string Description => ContentLocalization.Field(this, "wheel", "description", description);
    /// <summary>
    /// Three conditions must hold together: the flag is set, the rim is not exclusive, and it is
    /// not a trash rim. The flag alone does not put a rim in the rotation.
    /// </summary>
    public bool RotatingStockEligible => rotatingStockEligible && !exclusive && category != RimCategory.TrashRim;
    /// <summary>
    /// Asks whether the path exists without loading the meshes.
    /// </summary>
    public bool HasTemplate => template != null && Assets.Exists(template);
    public Template? Template => Assets.Load<Template>(template);
    public bool FinishLocked => exclusive;
    public PaintPreset DefaultRimFinish => RimFinishCatalog.GetById(defaultRimFinishId);
    /// <summary>
    /// The colour is resolved against the finish's resolved id, not the stored one, so it matches
    /// the finish that the lookup really gave.
    /// </summary>
    public PaintColor DefaultRimColor => RimColorCatalog.Resolve(DefaultRimFinish.Id, defaultRimColorId);
    /// <summary>
    /// An empty lip finish id takes the face's id, so this gives a finish even for a rim without a
    /// separate lip.
    /// </summary>
    public PaintPreset FactoryLipFinishOrRim => RimFinishCatalog.GetById(defaultRimLipFinishId.OrIfEmpty(defaultRimFinishId));

    /// <summary>
    /// Null means the lip has no factory colour of its own: either the rim is not two-tone or no
    /// lip colour is named.
    /// </summary>
    public Color? FactoryLipTint => twoTonePaint && !string.IsNullOrEmpty(defaultRimLipColorId)
        ? RimColorCatalog.Resolve(FactoryLipFinishOrRim.Id, defaultRimLipColorId).Color
        : null;

    /// <summary>
    /// Stricter than FactoryLipFinishOrRim: it is null unless the lip has a tint and names its own
    /// finish, so callers can tell a chosen finish from one borrowed from the face.
    /// </summary>
    public PaintPreset? FactoryLipFinish =>
        FactoryLipTint != null && !string.IsNullOrEmpty(defaultRimLipFinishId) ? FactoryLipFinishOrRim : null;

    public Sprite? PreviewImage => PictureIn(DefaultRimFinish, DefaultRimColor, RimInventory.FactoryLip(this));
    public RimCategory Category => category;
    public int Price => price;
    public int UnlockRequirement => unlockRequirement;
    public bool Exclusive => exclusive;
    public bool V9MetadataImported => v9MetadataImported;
    public bool TwoTonePaint => twoTonePaint;
    public string DefaultRimLipColorId => defaultRimLipColorId;
    public string DefaultRimLipFinishId => defaultRimLipFinishId;

    public Sprite? PictureIn(PaintPreset finish, PaintColor color, RimLip lip) =>
        previewImage ?? PartPictures.Of(this, finish, color, lip);
}
