/*
 * Describes a tail pipe for shops and cars: its texts, unlock level, stock finish, style and model
 * path. The model is loaded when Template is first read, and pictures are chosen by finish.
 */
using Vantor.Car.Preview;
using Vantor.Car.Look;

namespace Vantor.Data;

public enum ExhaustFinish { Titanium, Burnt, Plain }

public enum ExhaustStyle : byte { Street, Race, Kaido, Fun }

/// <summary>One design of tail pipe.</summary>
public sealed class ExhaustDefinition : Asset, IIdentified
{
    public string id;
    public string displayName;
    public string description;
    public string template;    // a path, so that listing the pipes loads no meshes
    public Sprite previewImage;
    public int requiredLevel;
    public bool isDefault;
    public ExhaustFinish stockFinish;
    public ExhaustStyle style;

    /// <summary>The mouths of the one outlet that the template is.</summary>
    public ExhaustTipSet.Tip[] tips = [];

    /// <summary>
    /// A blank id falls back to the asset's name, so renaming such an asset changes its id.
    /// </summary>
    public new string Id => id.OrIfBlank(Name);
    public string DisplayName => ContentLocalization.Field(this, "exhaust", "displayName", displayName.OrIfBlank(Name));
    public string Description => ContentLocalization.Field(this, "exhaust", "description", description);

    /// <summary>
    /// Keeps the loaded model for later reads. A load that gives null is tried again next time.
    /// </summary>
    public Template? Template => field ??= Assets.Load<Template>(template);
    public Sprite? PreviewImage => PictureIn(stockFinish);
    public int RequiredLevel => requiredLevel;
    public bool IsDefault => isDefault;
    public ExhaustFinish StockFinish => stockFinish;
    public ExhaustStyle Style => style;

    /// <summary>
    /// A picture set on the asset wins for each finish, so the finish matters just when
    /// previewImage is null.
    /// </summary>
    public Sprite? PictureIn(ExhaustFinish finish) => previewImage ?? PartPictures.Of(this, finish);
}
