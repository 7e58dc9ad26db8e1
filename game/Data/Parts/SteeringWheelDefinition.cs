using Vantor.Engine.UI;
using Vantor.Localization;

namespace Vantor.Data;

/// <summary>One steering wheel.</summary>
public sealed class SteeringWheelDefinition : Asset, IIdentified
{
    public string id;
    public string displayName;
    public Sprite image;
    public Color tint = Color.White;
    public bool isDefault;
    public int requiredLevel;
    public Template model;

    public new string Id => id.OrIfBlank(Name);
    public string DisplayName => ContentLocalization.Field(this, "steering", "displayName", displayName.OrIfBlank(Id));

    public Sprite Image => image;
    public Color Tint => tint;
    public bool IsDefault => isDefault;
    public int RequiredLevel => requiredLevel;
    public Template Model => model;
}
