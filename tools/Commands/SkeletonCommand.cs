/*
 * Builds an XML template from a component class by reflection and prints it. Print walks the
 * authored fields that the class doesn't take from Component itself: IsReference separates those
 * that point at nodes or components from plain values, NodeFor makes a child node for the former,
 * and Describe words the default of the latter for a comment.
 */
using System.Globalization;
using System.Reflection;
using System.Xml.Linq;

namespace Vantor.Tools;

/// <summary>Prints the beginning of a template for a component class, so that none of its authored fields is forgotten.</summary>
public sealed class SkeletonCommand : ICommand
{
    public string Name => "skeleton";
    public string Purpose => "Prints the beginning of a template for a component class.";
    public string Usage => "CLASS";

    /// <summary>A template that loads without a fault: a node for every reference, and the other fields' defaults in comments.</summary>
    public static XElement Print(Type type)
    {
        var root = new XElement(type.Name, new XAttribute("fill", 0));
        // An instance is made just to read the values its fields start with.
        object defaults = Authoring.Create(type);
        foreach (var field in Authoring.FieldsOf(type).Where(field => field.DeclaringType != typeof(Component)))
        {
            var element = Authoring.ElementOf(field.FieldType);
            // Plain values become comments, references become nodes. Where no node can be made, as
            // for an interface, the attribute "none" stands in.
            if (!IsReference(field)) root.Add(new XComment($" {field.Name}=\"{Describe(field, defaults)}\" "));
            else if (NodeFor(element ?? field.FieldType, element == null ? "id" : "item", field.Name) is { } node) root.Add(node);
            else root.Add(new XAttribute(field.Name, "none"));
        }
        return root;
    }

    public int Run(Arguments arguments)
    {
        if (arguments.Words is not [var name]) throw new UsageException("./tool skeleton " + Usage);
        var type = Authoring.FindType(name, typeof(Component)) ?? throw new UsageException($"There is no component \"{name}\".");
        Console.WriteLine(Print(type));
        return 0;
    }

    /// <summary>
    /// A list counts by the type of its elements, anything else by its own type.
    /// </summary>
    static bool IsReference(FieldInfo field) => (Authoring.ElementOf(field.FieldType) ?? field.FieldType) is var type
        && (type == typeof(Node) || type.IsInterface || type.IsSubclassOf(typeof(Component)));

    static XElement NodeFor(Type type, string role, string name)
    {
        if (type == typeof(Graphic)) type = typeof(Image);
        // Covers interfaces too, which reflection reports as abstract. The caller then writes
        // "none".
        if (type.IsAbstract) return null;
        string element = type == typeof(UiRect) ? nameof(Node) : type.Name;
        var node = new XElement(element, new XAttribute(role, name), new XAttribute("size", "100 100"));
        // Goes one level deep only: required references of the new node are set to "none" rather
        // than given nodes of their own, so classes that refer to each other can't recurse.
        foreach (var inner in Authoring.FieldsOf(type).Where(IsReference))
        {
            if (!inner.GetCustomAttribute<AuthoredAttribute>().Optional) node.Add(new XAttribute(inner.Name, "none"));
        }
        return node;
    }

    /// <summary>
    /// The order of the arms matters, as the first match wins. A vector printed as "&lt;1, 2&gt;"
    /// becomes "1 2". Null matches none of the typed arms and falls to the last two, which describe
    /// the field's type instead of a value.
    /// </summary>
    static string Describe(FieldInfo field, object defaults) => field.GetValue(defaults) switch
    {
        Color color => "#" + color.ToHexRgba(),
        bool flag => flag ? "true" : "false",
        string text => text,
        IFormattable value => value.ToString(null, CultureInfo.InvariantCulture).Trim('<', '>').Replace(",", ""),
        _ when field.FieldType.IsSubclassOf(typeof(Asset)) => $"(path of a {field.FieldType.Name})",
        _ => $"({ValueText.Describe(field.FieldType)})",
    };
}
