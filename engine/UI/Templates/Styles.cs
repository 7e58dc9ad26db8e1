using System.Xml;
using System.Xml.Linq;

namespace Vantor.Engine.UI;

/// <summary>
/// Named sets of attributes that all templates share. In their file each element is a component class with a name;
/// "like" takes over the attributes of another style of that class.
/// </summary>
static class Styles
{
    public const string File = "UI/Shared.styles";

    static (string Path, XElement Root)? loaded;

    public static IEnumerable<XAttribute>? Find(Type? type, string name)
    {
        if (type == null || Assets.Locate(File) is not { } path) return null;
        if (loaded?.Path != path) loaded = (path, Read(path));
        var style = loaded.Value.Root.Elements(type.Name).FirstOrDefault(style => (string?)style.Attribute("name") == name);
        return style == null ? Find(type.BaseType, name) : AttributesOf(style);
    }

    static XElement Read(string path)
    {
        try
        {
            return XElement.Load(path, LoadOptions.SetLineInfo);
        }
        catch (XmlException exception)
        {
            Log.Fault(File, Math.Max(1, exception.LineNumber), exception.Message);
            return new XElement(nameof(Styles));
        }
    }

    // A style can only be like an earlier one, so there are no circles.
    static IEnumerable<XAttribute> AttributesOf(XElement style)
    {
        string? like = (string?)style.Attribute("like");
        var model = style.ElementsBeforeSelf(style.Name).FirstOrDefault(other => (string?)other.Attribute("name") == like);
        var own = style.Attributes().Where(attribute => attribute.Name != "name" && (attribute.Name != "like" || model == null));
        return model == null ? own : own.Concat(AttributesOf(model)).DistinctBy(attribute => attribute.Name);
    }
}
