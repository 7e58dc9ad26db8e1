/*
 * Turns template XML into a Template by walking the elements from parent to child. Read makes the
 * root and hands it to BuildFile, which loads the XML; BuildNode, Apply and BuildChild then
 * recurse, adding nodes and components and noting ids and items as they go. Apply only queues the
 * filling of fields, and BuildFile runs that queue after the walk, then the work given to Later. A
 * Use element runs a nested reader to its end on the same node, so what the including file writes
 * comes second and wins.
 */
using System.Reflection;
using System.Xml;
using System.Xml.Linq;

namespace Vantor.Engine;

/// <summary>
/// Builds one XML file into dormant nodes: first the tree, then the fields, so that a reference may point ahead.
/// An included file gets a reader of its own, which keeps its ids private.
/// </summary>
internal sealed class TemplateReader
{
    readonly string file;
    readonly TemplateReader? includer;
    readonly DataBinder binder;
    readonly Dictionary<string, Target> ids = [];
    /// <summary>
    /// Kept in the order of the walk, which is also the order in which FillByName puts them into a
    /// list field.
    /// </summary>
    readonly List<(string Item, Target Target)> items = [];
    /// <summary>
    /// Work that a fill hands to Later still runs, because later is enumerated only after fills has
    /// ended. Neither list may grow while it is itself being run.
    /// </summary>
    readonly List<Action> fills = [], later = [];

    /// <summary>What an id stands for; an included file also opens its own ids.</summary>
    sealed record Target(Node Node, Component? Component, TemplateReader? Inner = null)
    {
        /// <summary>
        /// The element's own component goes before Node.Get, so an id on a With element means that
        /// very component even when its node has others of the type.
        /// </summary>
        public object? As(Type type) => type == typeof(Node) ? Node : type.IsInstanceOfType(Component) ? Component : Node.Get(type);

        /// <summary>A generated template has no ids, so its nodes go by their names.</summary>
        public Target? Find(string path) => Inner != null ? Inner.FindTarget(path)
            : Node.FindDescendant(path) is { } named ? new Target(named, null) : null;
    }

    TemplateReader(string file, TemplateReader? includer)
    {
        (this.file, this.includer) = (file, includer);
        binder = new DataBinder(Assets.ShortName(file)) { FindReference = Find };
    }

    public static Template Read(string file)
    {
        var root = Node.Dormant(Path.GetFileNameWithoutExtension(file));
        new TemplateReader(file, null).BuildFile(root);
        // The template takes its name from the root, so this must follow BuildFile, where a name
        // attribute may have replaced the file's name.
        return new Template(root);
    }

    public void Later(Action work) => later.Add(work);

    public void Fault(XObject at, string text) => binder.Fault(TemplateElement.LineOf(at), text);

    public object? Find(string reference, Type type) => reference.StartsWith('#') ? FindTarget(reference[1..])?.As(type) : null;

    /// <summary>
    /// Only the first slash splits: for "car/door/handle" this file looks up "car" and passes
    /// "door/handle" on to that target, whose own reader splits again.
    /// </summary>
    Target? FindTarget(string path) => path.Split('/', 2) switch
    {
        [var outer, var inner] => ids.GetValueOrDefault(outer)?.Find(inner),
        _ => ids.GetValueOrDefault(path),
    };

    Component? BuildFile(Node root)
    {
        XElement element;
        try
        {
            // Without the line info LineOf would give 0 for every fault.
            element = XElement.Load(file, LoadOptions.SetLineInfo);
        }
        catch (XmlException exception)
        {
            // The exception's line is 0 when it is unknown, and faults count from 1.
            binder.Fault(Math.Max(1, exception.LineNumber), exception.Message);
            StandIn.AddTo(root);
            return null;
        }
        Component? component = BuildNode(element, root);
        foreach (Action work in fills.Concat(later)) work();
        return component;
    }

    /// <summary>
    /// Returns the component of the element itself. For the root of an included file, Include
    /// passes it on, so attributes on the Use element can set its fields.
    /// </summary>
    Component? BuildNode(XElement source, Node node)
    {
        Target target = source.Name.LocalName switch
        {
            "Use" => Include(source, node),
            "Node" => new Target(node, null),
            var type => new Target(node, AddComponent(source, node, type)),
        };
        Apply(source, target);
        return target.Component;
    }

    Target Include(XElement source, Node node)
    {
        string path = source.Attribute("src")?.Value ?? "";
        string? included = Assets.Locate(path + ".xml");
        if (included != null && !IsReading(included))
        {
            // The inner root is built right on this node, with no extra level between, and its
            // fields are filled before this returns.
            var inner = new TemplateReader(included, this);
            return new Target(node, inner.BuildFile(node), inner);
        }
        if (included == null && Assets.Load<Template>(path) is { } generated)
        {
            // Unlike an included file, the copy hangs one level below the node. The target has no
            // component, so attributes left over on this Use element are reported as unknown.
            generated.InstantiateDormant().SetParent(node);
            return new Target(node, null);
        }
        Fault(source, included == null ? $"Use.src: no template \"{path}\"" : $"Use.src: \"{path}\" includes itself");
        StandIn.AddTo(node);
        return new Target(node, null);
    }

    /// <summary>
    /// Asks each includer in turn, so a loop through several files is found too: when A includes B
    /// and B includes A, B's reader learns it from A's. Without this the readers would nest without
    /// end.
    /// </summary>
    bool IsReading(string other) => Path.GetFullPath(file) == Path.GetFullPath(other) || includer?.IsReading(other) == true;

    Component? AddComponent(XElement source, Node node, string typeName)
    {
        if (Authoring.FindType(typeName, typeof(Component)) is { } type) return node.Add(type);
        Fault(source, $"expected the name of a component class, not \"{typeName}\"");
        StandIn.AddTo(node);
        return null;
    }

    void Apply(XElement source, Target target)
    {
        var element = new TemplateElement(this, source, target.Node, target.Component);
        // These were read straight from the source to choose the target; left in, they would be
        // taken for fields.
        element.Attributes.RemoveAll(attribute => (source.Name.LocalName, attribute.Name.LocalName)
            is ("Use", "src") or ("With", "is") or ("Set", "on" or "is"));
        // The first holder keeps the id. On a Set element it gives a node inside the included
        // template a name in this file.
        if (element.Take("id") is { } id && !ids.TryAdd(id, target)) Fault(source, $"the id \"{id}\" is used twice");
        if (!element.IsWith) ReadIdentity(element, target);
        // Extensions run before the fill is queued and the pose is read, so whatever they take is
        // seen by neither.
        foreach (ITemplateExtension extension in TemplateElement.Extensions) extension.Read(element);
        if (!element.IsWith) ReadPose(element);
        fills.Add(() => FillFields(source, element));
        foreach (XElement child in source.Elements().Where(child => !IsField(child))) BuildChild(child, target);
    }

    void BuildChild(XElement source, Target parent)
    {
        Node node = parent.Node;
        if (source.Name == "With") Apply(source, new Target(node, AddComponent(source, node, source.Attribute("is")?.Value ?? "")));
        else if (source.Name == "Set") Override(source, parent);
        else BuildNode(source, new Node(source.Attribute("id")?.Value ?? DefaultName(source), node));
    }

    static string DefaultName(XElement source) => source.Name == "Use" ? Path.GetFileName(source.Attribute("src")?.Value ?? "Use")
        : source.Name.LocalName;

    void Override(XElement source, Target use)
    {
        string? on = source.Attribute("on")?.Value, typeName = source.Attribute("is")?.Value;
        // Without "on" the element means the included root itself.
        Target? target = on == null ? use : use.Find(on);
        if (target != null && typeName != null)
        {
            // Set looks for a component that is already there and does not add one.
            Component? named = Authoring.FindType(typeName, typeof(Component)) is { } type ? target.Node.Get(type) : null;
            target = named == null ? null : target with { Component = named };
        }
        if (target == null) Fault(source, $"Set: the included template has no {typeName ?? "node"} with id=\"{on}\"");
        else Apply(source, target);
    }

    void ReadIdentity(TemplateElement element, Target target)
    {
        Node node = element.Node;
        if (element.Take("item") is { } item) items.Add((item, target));
        // An absent attribute keeps the present value, which on Use and Set is the one from the
        // included file.
        node.Name = element.Take("name") ?? node.Name;
        node.Active = element.Take<bool>("active") ?? node.Active;
        if (element.Take<int>("layer") is { } layer) node.SetLayerOfTree(layer);
    }

    static void ReadPose(TemplateElement element)
    {
        Node node = element.Node;
        node.LocalPosition = element.Take<Vector3>("at") ?? node.LocalPosition;
        node.LocalRotation = element.Take<Quaternion>("turn") ?? node.LocalRotation;
        if (element.Take("scale") is not { } scale) return;
        // "2" gives (2, 2, 2); other texts must parse as a vector.
        if (ValueText.Numbers(scale) is [var even]) node.LocalScale = new Vector3(even);
        else if (ValueText.TryParse(scale, out Vector3 uneven)) node.LocalScale = uneven;
        else element.Fault($"scale: expected one number or three, not \"{scale}\"");
    }

    void FillFields(XElement source, TemplateElement element)
    {
        List<(string Name, DataNode Value)> members = MembersOf(element.Attributes, source.Elements().Where(IsField));
        if (element.Component is not { } component)
        {
            // Other elements lack a component only because AddComponent failed, which it has
            // reported already.
            if (source.Name.LocalName is not ("Node" or "Use" or "Set")) return;
            foreach ((string name, DataNode value) in members) binder.Fault(value.Line, $"\"{name}\" is no attribute of a plain node");
            return;
        }
        List<FieldInfo?> written = members.ConvertAll(member => binder.Set(component, member.Name, member.Value));
        // The included file has filled its own fields by name from its own ids; doing it again
        // with this file's would replace them or report them missing.
        if (element.IsOverride) return;
        foreach (FieldInfo field in Authoring.FieldsOf(component.GetType()))
            if (!written.Contains(field)) FillByName(source, component, field);
    }

    // A reference that is not written takes the node whose id is the field's name, a list the nodes with that item.
    void FillByName(XElement source, Component component, FieldInfo field)
    {
        Type? element = Authoring.ElementOf(field.FieldType);
        Type type = element ?? field.FieldType;
        if (!DataBinder.IsSceneReference(type)) return;
        List<object?> found = element == null
            ? [ids.GetValueOrDefault(field.Name)?.As(type)]
            : [.. items.Where(entry => entry.Item == field.Name).Select(entry => entry.Target.As(type))];
        // A list is all or nothing: one item without the wanted type, or no item at all, leaves
        // the field unset.
        if (found.Count > 0 && !found.Contains(null))
        {
            field.SetValue(component, element == null ? found[0] : DataBinder.NewList(field.FieldType, element, found));
            return;
        }
        // Relies on every field from FieldsOf bearing the Authored attribute.
        if (field.GetCustomAttribute<AuthoredAttribute>()!.Optional) return;
        Fault(source, $"{component.GetType().Name}.{field.Name}: no {type.Name} with {(element == null ? "id" : "item")}=\"{field.Name}\"; "
            + $"add one or write {field.Name}=\"none\"");
    }

    /// <summary>
    /// Case decides: a child such as "offset" is a field of its parent, one such as "Node" is built
    /// as a child.
    /// </summary>
    static bool IsField(XElement element) => char.IsLower(element.Name.LocalName[0]);

    static List<(string, DataNode)> MembersOf(IEnumerable<XAttribute> attributes, IEnumerable<XElement> fields) =>
    [
        .. attributes.Select(field => (field.Name.LocalName, new DataNode(TemplateElement.LineOf(field)) { Text = field.Value })),
        .. fields.Select(field => (field.Name.LocalName, DataOf(field))),
    ];

    static DataNode DataOf(XElement source)
    {
        int line = TemplateElement.LineOf(source);
        // One "item" child makes the whole element a list, and then all its children become
        // entries, whatever their names.
        if (source.Element("item") != null) return new DataNode(line) { Items = [.. source.Elements().Select(DataOf)] };
        // Bare text is a plain value; an element with neither text nor content becomes an empty
        // set of members below.
        if (source is { HasAttributes: false, HasElements: false, Value.Length: > 0 }) return new DataNode(line) { Text = source.Value };
        return new DataNode(line) { Members = MembersOf(source.Attributes(), source.Elements()) };
    }
}
