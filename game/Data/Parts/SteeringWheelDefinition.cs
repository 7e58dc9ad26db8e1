/*
 * Describes a steering wheel, with its picture and model held as paths and loaded on first read.
 */
namespace Vantor.Data;

/// <summary>One steering wheel.</summary>
public sealed class SteeringWheelDefinition : Asset, IIdentified
{
    public string id;
    public string displayName;
    public string image, model;    // paths, so that listing the wheels loads no pictures and meshes
    public Color tint = Color.White;
    public bool isDefault;
    public int requiredLevel;

    public new string Id => id.OrIfBlank(Name);
    /// <summary>
    /// A blank display name falls back to Id, which itself falls back to the asset's name.
    /// </summary>
    public string DisplayName => ContentLocalization.Field(this, "steering", "displayName", displayName.OrIfBlank(Id));

    /// <summary>
    /// A null result is not kept, so the next read tries the load again.
    /// </summary>
    public Sprite? Image => field ??= Assets.Load<Sprite>(image);
    public Color Tint => tint;
    public bool IsDefault => isDefault;
    public int RequiredLevel => requiredLevel;
    public Template? Model => field ??= Assets.Load<Template>(model);
}
