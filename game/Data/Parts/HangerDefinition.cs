namespace Vantor.Data;

/// <summary>An ornament that hangs from a bumper.</summary>
public sealed class HangerDefinition : Asset, IIdentified
{
    public string displayName = "";
    public string template, previewImage;    // paths, so that listing the hangers loads no meshes and pictures
    public Vector3 localPositionOffset;
    public Vector3 localEulerOffset;    // degrees
    public Vector3 localScale = Vector3.One;
    public int requiredLevel;
    public bool exclusive;    // never in the parts store

    public new string Id => Name;
    public string DisplayName => ContentLocalization.Field(this, "hanger", "displayName", displayName.OrIfBlank(Name));
    public Quaternion LocalRotationOffset => Turn.Euler(localEulerOffset);
    public Vector3 LocalScale => localScale.Approximately(Vector3.Zero) ? Vector3.One : localScale;

    public Template? Template => field ??= Assets.Load<Template>(template);
    public Sprite? PreviewImage => field ??= Assets.Load<Sprite>(previewImage);
    public Vector3 LocalPositionOffset => localPositionOffset;
    public int RequiredLevel => requiredLevel;
    public bool Exclusive => exclusive;
}
