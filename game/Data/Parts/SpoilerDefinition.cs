using Vantor.Car.Preview;

namespace Vantor.Data;

/// <summary>One wing. A car takes it when its spoiler point has a child named after the wing's template.</summary>
public sealed class SpoilerDefinition : Asset, IIdentified
{
    public string id;
    public string displayName;
    public string description;
    public string template;    // a path, so that listing the wings loads no meshes
    public bool carExclusive;
    public int requiredLevel;
    public Sprite previewImage;

    public new string Id => id.OrIfBlank(Name);
    public string DisplayName => ContentLocalization.Field(this, "spoiler", "displayName", displayName.OrIfBlank(Name));
    public string Description => ContentLocalization.Field(this, "spoiler", "description", description);

    public Template? Template => field ??= Assets.Load<Template>(template);
    public bool CarExclusive => carExclusive;
    public int RequiredLevel => requiredLevel;
    public Sprite? PreviewImage => PictureOn(null);

    public Sprite? PictureOn(CarDefinition? car) => previewImage ?? PartPictures.Of(this, car);

    public static Node? FindDeep(Node? root, string name) => root?.Tree().FirstOrDefault(node => node.Name == name);

    public bool HasFitOn(CarDefinition? car) => template != null && Array.Exists(SpoilerPoints.FitsOn(car), IsThisWing);

    public Node? FindAuthoredFit(Node mount)
    {
        if (mount == null) return null;
        foreach (var child in mount.Children)
        {
            if (IsThisWing(child.Name)) return child;
        }
        return null;
    }

    /// <summary>The template's name, alone or followed by an underscore and a variant.</summary>
    public bool IsThisWing(string childName) => Path.GetFileName(template) is { } name
        && childName.StartsWith(name, StringComparison.Ordinal)
        && childName.AsSpan(name.Length) is [] or ['_', _, ..];
}
