using System.Xml;
using System.Xml.Linq;

namespace Vantor.Engine;

/// <summary>
/// Gives template elements attributes beyond the fields of their component. Add one to <see cref="TemplateElement.Extensions"/>.
/// </summary>
public interface ITemplateExtension
{
    /// <summary>Called for each element, parents first, once its node and component exist. Take the attributes that are yours.</summary>
    void Read(TemplateElement element);
}

/// <summary>One element of a template while it is being read.</summary>
public sealed class TemplateElement
{
    readonly TemplateReader reader;
    readonly XElement source;

    internal TemplateElement(TemplateReader reader, XElement source, Node node, Component? component)
    {
        this.reader = reader;
        this.source = source;
        Node = node;
        Component = component;
        Attributes = [.. source.Attributes()];
    }

    /// <summary>The engine's own extensions are listed here; a game adds its own before it loads a template.</summary>
    public static List<ITemplateExtension> Extensions { get; } = [new UI.CanvasTemplateExtension()];

    public Node Node { get; }

    /// <summary>The component whose fields the remaining attributes fill; null on a plain node.</summary>
    public Component? Component { get; }

    /// <summary>A <c>With</c> element, on which node attributes such as "size" are fields.</summary>
    public bool IsWith => source.Name == "With";

    /// <summary>A <c>Use</c> or <c>Set</c> element: the node comes from another file, and what is not named must stay as it is.</summary>
    public bool IsOverride => source.Name == "Use" || source.Name == "Set";

    internal List<XAttribute> Attributes { get; }

    public bool Has(string attribute) => Attributes.Exists(other => other.Name == attribute);

    /// <summary>The attribute's text, which then is no field any more; null when it is absent.</summary>
    public string? Take(string attribute)
    {
        XAttribute? found = Attributes.Find(other => other.Name == attribute);
        if (found != null) Attributes.Remove(found);
        return found?.Value;
    }

    /// <summary>As <see cref="Take(string)"/>, parsed; a value that does not fit is reported and counts as absent.</summary>
    public T? Take<T>(string attribute) where T : struct
    {
        if (Take(attribute) is not { } text) return null;
        if (ValueText.TryParse(text, out T value)) return value;
        Fault($"{attribute}: expected {ValueText.Describe(typeof(T))}, not \"{text}\"");
        return null;
    }

    /// <summary>Runs once the whole file stands and its fields are filled, when <see cref="Find"/> knows every id.</summary>
    public void Later(Action work) => reader.Later(work);

    /// <summary>The node or component that "#id" or "#id/inner" means, or null.</summary>
    public object? Find(string reference, Type type) => reader.Find(reference, type);

    public void Fault(string text) => reader.Fault(source, text);

    internal static int LineOf(XObject source) => ((IXmlLineInfo)source).LineNumber;
}
