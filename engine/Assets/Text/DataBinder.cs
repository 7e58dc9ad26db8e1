/*
 * Turns parsed data nodes into field values by reflection. Fill goes through a record's members
 * and hands each to Set, which finds the field, lets Convert choose a conversion by the field's
 * type and the node's shape, and stores the result. Records lead back into Fill, and items of
 * lists and tables back into Convert. A value that does not fit throws Mismatch, which the nearest
 * Set catches and logs, so the remaining fields are still filled.
 */
using System.Collections;
using System.Reflection;

namespace Vantor.Engine;

/// <summary>Fills authored fields from data. What does not fit is reported with its line, and the field keeps its default.</summary>
internal sealed class DataBinder(string file)
{
    const string TypeKey = "$type";

    /// <summary>Finds the node or component that "#id" means; only templates have one.</summary>
    public Func<string, Type, object?>? FindReference { get; init; }

    public static bool IsSceneReference(Type type) => type == typeof(Node) || type.IsInterface || typeof(Component).IsAssignableFrom(type);

    public void Fault(int line, string text) => Log.Fault(file, line, text);

    public Type? TypeNamedBy(DataNode data, Type kind)
    {
        // "$type" wins over "is" when both are present. Null comes back silently when neither
        // holds a text, but with a fault when the name is unknown.
        if ((data.Member(TypeKey) ?? data.Member("is")) is not { Text: { } name } named) return null;
        Type? type = Authoring.FindType(name, kind);
        if (type == null) Fault(named.Line, $"there is no {kind.Name} class \"{name}\"");
        return type;
    }

    public void Fill(object target, DataNode record)
    {
        if (record.Members == null) Fault(record.Line, $"expected the fields of a {target.GetType().Name}");
        foreach ((string name, DataNode value) in record.Members ?? [])
            if (name is not (TypeKey or "is")) Set(target, name, value);
    }

    /// <summary>
    /// Returns the field even when its value was refused and logged; null means only that there is
    /// no such field.
    /// </summary>
    public FieldInfo? Set(object target, string name, DataNode data)
    {
        Type type = target.GetType();
        if (Authoring.FieldOf(type, name) is not { } field)
        {
            string known = string.Join(", ", Authoring.FieldsOf(type).Select(other => other.Name).Take(40));
            Fault(data.Line, $"{type.Name} has no field \"{name}\"; expected one of {known}");
            return null;
        }
        try
        {
            // Only a record needs the present value, as the base it is laid over. If Convert
            // throws, SetValue is not reached and the default stays. One bad item therefore costs
            // a whole list, while a bad field inside a nested record costs only that field.
            field.SetValue(target, Convert(data, field.FieldType, data.Members == null ? null : field.GetValue(target)));
        }
        catch (Mismatch mismatch)
        {
            Fault(mismatch.Line, $"{type.Name}.{field.Name}: {mismatch.Message}");
        }
        return field;
    }

    object? Convert(DataNode data, Type type, object? existing)
    {
        // Must come before Nullable is unwrapped, since Absent tells int? from int. The word
        // "none" clears references only; in a string field it stays a text.
        if (data.IsNull || (data.Text == "none" && !type.IsValueType && type != typeof(string))) return Absent(type, data);
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (Authoring.ElementOf(type) is { } element) return ConvertList(data, type, element);
        if (Authoring.IsGeneric(type, typeof(Dictionary<,>))) return ConvertTable(data, type);
        if (data.Members != null) return ConvertRecord(data, type, existing);
        // Only a node with Items gets this far without a text, which ConvertRow relies on.
        if (data.Text == null) return ConvertRow(data, type);
        if (typeof(Asset).IsAssignableFrom(type))
            return Assets.Load(data.Text, type) ?? throw new Mismatch(data, $"no {Noun(type)} \"{data.Text}\"");
        if (IsSceneReference(type))
            return FindReference?.Invoke(data.Text, type) ?? throw new Mismatch(data, $"no {type.Name} at \"{data.Text}\"");
        return ValueText.Parse(data.Text, type) ?? throw Expected(data, type);
    }

    /// <summary>
    /// An absent list becomes an empty one rather than null; a plain struct or number cannot be
    /// absent and is a mismatch.
    /// </summary>
    static object? Absent(Type type, DataNode data)
    {
        if (type.IsValueType && Nullable.GetUnderlyingType(type) == null) throw Expected(data, type);
        return Authoring.ElementOf(type) is { } element ? NewList(type, element, []) : null;
    }

    object ConvertList(DataNode data, Type type, Type element)
    {
        // A single text counts as a list of its words, so "a, b" gives two items, each with the
        // line of the whole. An empty record gives an empty list.
        IEnumerable<DataNode> items = data switch
        {
            { Items: not null } => data.Items,
            { Text: not null } => ValueText.Words(data.Text).Select(word => new DataNode(data.Line) { Text = word }),
            { Members: [] } => [],
            _ => throw Expected(data, type),
        };
        return NewList(type, element, [.. items.Select(item => Convert(item, element, null))]);
    }

    public static object NewList(Type type, Type element, List<object?> items)
    {
        // The array has the exact element type, so it can be the result itself or the argument of
        // a collection's constructor.
        var array = Array.CreateInstance(element, items.Count);
        for (int i = 0; i < items.Count; i++) array.SetValue(items[i], i);
        return type.IsArray ? array : Activator.CreateInstance(type, array)!;
    }

    IDictionary ConvertTable(DataNode data, Type type)
    {
        var table = (IDictionary)Authoring.Create(type);
        foreach ((string name, DataNode value) in data.Members ?? throw new Mismatch(data, "expected names with values"))
        {
            // The name is wrapped as a text node so that keys follow the same rules as values. A
            // repeated key overwrites the earlier entry.
            object key = Convert(new DataNode(value.Line) { Text = name }, type.GenericTypeArguments[0], null)!;
            table[key] = Convert(value, type.GenericTypeArguments[1], null);
        }
        return table;
    }

    // A record is laid over the field's default, so that it too needs only what differs.
    object ConvertRecord(DataNode data, Type type, object? existing)
    {
        if (type.IsPrimitive || type.IsEnum || type == typeof(string)) throw Expected(data, type);
        Type? named = TypeNamedBy(data, type);
        if (named == null && existing == null && type.IsAbstract) throw new Mismatch(data, $"expected \"{TypeKey}\" to name a {type.Name}");
        object record = named != null || existing == null ? Authoring.Create(named ?? type) : existing;
        // A class instance is copied before filling, so the object that the field held is not
        // changed. A struct needs no copy, because reading it by reflection already boxed a new
        // one.
        if (record == existing && !type.IsValueType) record = Authoring.Copy(existing);
        Fill(record, data);
        (record as Asset)?.OnLoaded();
        return record;
    }

    /// <summary>
    /// Joins [0.5, 1] into "0.5 1" and parses that as a struct; an item that is no text becomes
    /// "?", which no number accepts.
    /// </summary>
    static object ConvertRow(DataNode data, Type type) =>
        (type.IsValueType ? ValueText.Parse(string.Join(' ', data.Items!.Select(item => item.Text ?? "?")), type) : null)
        ?? throw Expected(data, type);

    static string Noun(Type type) => type.Assembly == typeof(Asset).Assembly ? type.Name.ToLowerInvariant() : type.Name;

    static Mismatch Expected(DataNode data, Type type) =>
        new(data, $"expected {ValueText.Describe(type)}" + (data.Text == null ? "" : $", not \"{data.Text}\""));

    sealed class Mismatch(DataNode data, string text) : Exception(text)
    {
        public int Line => data.Line;
    }
}
