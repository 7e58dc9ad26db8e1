using System.Collections.Concurrent;
using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vantor.Engine;

/// <summary>What loaders, clones and hashes know about a type: its authored fields and how to make one.</summary>
public static class Authoring
{
    const BindingFlags OwnFields = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    static readonly ConcurrentDictionary<Type, FieldInfo[]> authoredFields = new(), storedFields = new();
    static readonly ConcurrentDictionary<Type, bool> plainData = new(), constructible = new();
    static readonly Dictionary<string, List<Type>> typesByName = [];
    static readonly HashSet<Assembly> indexed = [];

    /// <summary>In declared order, those of base classes first.</summary>
    public static FieldInfo[] FieldsOf(Type type) =>
        authoredFields.GetOrAdd(type, static owner => [.. AllFields(owner).Where(field => IsAuthored(owner, field))]);

    /// <summary>The authored field of this name, whatever its case, or null.</summary>
    public static FieldInfo? FieldOf(Type type, string name)
    {
        FieldInfo[] fields = FieldsOf(type);
        return Array.FindLast(fields, field => field.Name == name)
            ?? Array.FindLast(fields, field => field.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
    }

    /// <summary>A new instance with its defaults.</summary>
    public static object Create(Type type)
    {
        bool hasConstructor = constructible.GetOrAdd(type, static t => t.IsValueType || t.GetConstructor(OwnFields, []) != null);
        return hasConstructor ? Activator.CreateInstance(type, nonPublic: true)! : RuntimeHelpers.GetUninitializedObject(type);
    }

    /// <summary>A deep copy of an asset's or record's authored fields. Assets that it refers to are shared.</summary>
    public static T Copy<T>(T original) where T : class => (T)new Cloner().CopyFields(original, Create(original.GetType()));

    /// <summary>The type of this short or full name that can stand for <paramref name="kind"/>, or null.</summary>
    public static Type? FindType(string name, Type kind)
    {
        lock (typesByName)
        {
            if (!typesByName.ContainsKey(name)) IndexAssemblies();
            return typesByName.GetValueOrDefault(name)?.Find(kind.IsAssignableFrom);
        }
    }

    /// <summary>The element type of an array or list, else null.</summary>
    public static Type? ElementOf(Type type) =>
        type.IsArray ? type.GetElementType() : IsGeneric(type, typeof(List<>)) ? type.GenericTypeArguments[0] : null;

    internal static bool IsGeneric(Type type, Type definition) => type.IsGenericType && type.GetGenericTypeDefinition() == definition;

    /// <summary>A value without references: its bytes are all of it.</summary>
    internal static bool IsPlainData(Type type) => plainData.GetOrAdd(type, static t =>
        t.IsPrimitive || t.IsEnum || (t.IsValueType && AllFields(t).All(field => IsPlainData(field.FieldType))));

    /// <summary>What an asset file keeps: all of a struct, and of a class its authored fields and the engine's own state.</summary>
    internal static FieldInfo[] StoredFieldsOf(Type type) => storedFields.GetOrAdd(type, static owner =>
        [.. AllFields(owner).Where(field => owner.IsValueType || IsAuthored(owner, field) || field.IsDefined(typeof(StoredAttribute)))]);

    static IEnumerable<FieldInfo> AllFields(Type? type) =>
        type == null ? [] : AllFields(type.BaseType).Concat(type.GetFields(OwnFields).OrderBy(field => field.MetadataToken));

    static bool IsAuthored(Type owner, FieldInfo field)
    {
        if (field.IsDefined(typeof(AuthoredAttribute))) return true;
        if (!field.IsPublic || owner.IsSubclassOf(typeof(Component)) || field.FieldType.IsSubclassOf(typeof(Delegate))) return false;
        return (owner.IsValueType || !field.IsInitOnly) && !field.IsDefined(typeof(NonSerializedAttribute));
    }

    static void IndexAssemblies()
    {
        Assembly engine = typeof(Authoring).Assembly;
        foreach (Assembly assembly in AppDomain.CurrentDomain.GetAssemblies())
        {
            if (!indexed.Add(assembly)) continue;
            if (assembly != engine && !assembly.GetReferencedAssemblies().Any(other => other.FullName == engine.FullName)) continue;
            foreach (Type type in assembly.GetTypes().Where(type => !type.IsAbstract && !type.Name.StartsWith('<')))
            {
                foreach (string name in new[] { type.Name, type.FullName! })
                {
                    typesByName.TryAdd(name, []);
                    typesByName[name].Add(type);
                }
            }
        }
    }
}
