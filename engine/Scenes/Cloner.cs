/*
 * Copies a node tree in two passes. CopyTree first builds the nodes and unfilled components below
 * a dormant root, noting each original's counterpart in a map, and only then fills the components'
 * fields. By then each component has its copy, so references within the tree resolve whichever
 * component comes first. Copy decides how a value is treated and recurses through containers and
 * objects.
 */
using System.Collections;
using System.Reflection;

namespace Vantor.Engine;

/// <summary>Deep copies of authored state. Assets are shared; nodes and components are swapped for their copies if they have one.</summary>
internal sealed class Cloner
{
    readonly Dictionary<object, object> copies = new(ReferenceEqualityComparer.Instance);
    readonly List<Component> originals = [];

    public static Node CopyTree(Node root)
    {
        var cloner = new Cloner();
        // A dormant root keeps the nodes below it inactive in the tree, so adding components in
        // CopyShape runs no hooks before their fields are filled.
        Node copy = cloner.CopyShape(root, Node.Dormant(root.Name));
        foreach (Component original in cloner.originals) cloner.CopyFields(original, cloner.copies[original]);
        return copy;
    }

    public object CopyFields(object from, object to)
    {
        // A struct is copied whole: the members of a positional record are private fields.
        Type type = from.GetType();
        foreach (FieldInfo field in type.IsValueType ? Authoring.StoredFieldsOf(type) : Authoring.FieldsOf(type))
            field.SetValue(to, Copy(field.GetValue(from)));
        return to;
    }

    Node CopyShape(Node from, Node to)
    {
        copies[from] = to;
        to.Layer = from.Layer;
        to.Active = from.Active;
        to.SetLocalPose(from.LocalPosition, from.LocalRotation);
        to.LocalScale = from.LocalScale;
        foreach (Component component in from.Components)
        {
            copies[component] = to.Add(component.GetType());
            originals.Add(component);
        }
        foreach (Node child in from.Children) CopyShape(child, new Node(child.Name, to));
        return to;
    }

    object? Copy(object? value)
    {
        if (value is null or string or Asset or ShaderId or Delegate) return value;
        // An entity outside the copied tree has no entry, so the copy keeps pointing at the
        // original.
        if (value is Entity) return copies.GetValueOrDefault(value, value);
        Type type = value.GetType();
        if (Authoring.IsPlainData(type)) return value;
        // Fields that share one object share its copy too. The entry is made before the object's
        // own fields are filled, so a cycle ends here. Arrays, lists and tables get no entry and
        // are copied once per reference.
        if (copies.TryGetValue(value, out object? known)) return known;
        return value switch
        {
            Array array => CopyArray(array),
            IList list => CopyList(list, (IList)Authoring.Create(type)),
            IDictionary table => CopyTable(table, (IDictionary)Authoring.Create(type)),
            _ => CopyFields(value, copies[value] = Authoring.Create(type)),
        };
    }

    Array CopyArray(Array array)
    {
        var copy = (Array)array.Clone();
        if (Authoring.IsPlainData(array.GetType().GetElementType()!)) return copy;
        for (int i = 0; i < copy.Length; i++) copy.SetValue(Copy(array.GetValue(i)), i);
        return copy;
    }

    IList CopyList(IList list, IList copy)
    {
        foreach (object? item in list) copy.Add(Copy(item));
        return copy;
    }

    IDictionary CopyTable(IDictionary table, IDictionary copy)
    {
        // Keys are copied as well: a table keyed by nodes of the tree ends up keyed by their
        // copies.
        foreach (DictionaryEntry entry in table) copy[Copy(entry.Key)!] = Copy(entry.Value);
        return copy;
    }
}
