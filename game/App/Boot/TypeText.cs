namespace Vantor.App;

/// <summary>Reads a type as the runtime's compiler writes it: <c>System.Collections.Generic.List`1[int]</c>.</summary>
sealed class TypeText(string text)
{
    /// <summary>All classes share the code that was compiled for one.</summary>
    const string AnyClass = "System.__Canon";

    static readonly Dictionary<string, Type> shortNames = new()
    {
        ["bool"] = typeof(bool), ["byte"] = typeof(byte), ["ubyte"] = typeof(byte), ["sbyte"] = typeof(sbyte), ["char"] = typeof(char),
        ["short"] = typeof(short), ["ushort"] = typeof(ushort), ["int"] = typeof(int), ["uint"] = typeof(uint), ["long"] = typeof(long),
        ["ulong"] = typeof(ulong), ["float"] = typeof(float), ["double"] = typeof(double), ["nint"] = typeof(nint), ["nuint"] = typeof(nuint),
    };

    int at;

    public Type Read() => Read(place: null);

    /// <summary>A list in brackets, to take the places of these parameters.</summary>
    public Type[] ReadArguments(Type[] places)
    {
        List<Type> arguments = [];
        do
        {
            at++;    // the bracket or the comma
            arguments.Add(Read(places.ElementAtOrDefault(arguments.Count)));
        }
        while (at < text.Length && text[at] == ',');
        at++;
        return [.. arguments];
    }

    Type Read(Type? place)
    {
        int start = at;
        while (at < text.Length && text[at] is not ('[' or ']' or ',')) at++;
        string name = text[start..at];
        Type type = name == AnyClass ? ClassFor(place) : shortNames.GetValueOrDefault(name) ?? Find(name);
        if (type.IsGenericTypeDefinition) type = type.MakeGenericType(ReadArguments(type.GetGenericArguments()));
        for (; text.AsSpan(at).StartsWith("[]"); at += 2) type = type.MakeArrayType();
        return type;
    }

    static Type ClassFor(Type? place) =>
        place?.GetGenericParameterConstraints().FirstOrDefault(constraint => constraint.IsClass && constraint != typeof(ValueType)) ?? typeof(string);

    // A library that nothing has called yet, such as the physics at the title, is not loaded. It bears the name that its types begin with.
    static Type Find(string name) =>
        AppDomain.CurrentDomain.GetAssemblies().Select(assembly => assembly.GetType(name)).FirstOrDefault(type => type != null)
        ?? Type.GetType($"{name}, {name.Split('.')[0]}") ?? throw new TypeLoadException(name);
}
