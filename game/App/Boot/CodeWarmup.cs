using System.Reflection;
using System.Runtime.CompilerServices;

namespace Vantor.App;

/// <summary>
/// The runtime's own collections and queries cannot be compiled ahead for the game's types, and each would hold up the frame that first needs
/// it. So another thread compiles those that <c>./tool code</c> has recorded, while the title shows.
/// </summary>
public static class CodeWarmup
{
    /// <summary>A line for each type, with the methods that are used of it, set apart by tabs.</summary>
    public const string Path = "App/CodeWarmup";

    const BindingFlags Everything = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;

    static bool hasStarted;

    public static void StartOnce()
    {
        if (hasStarted) return;
        hasStarted = true;
        new Thread(static () => CompileRecorded()) { IsBackground = true, Name = "Code warm-up" }.Start();
    }

    /// <summary>What a later version of the runtime no longer has is passed over.</summary>
    public static (int Compiled, int Missed) Compile(string recorded)
    {
        double startedAt = Time.Real;
        int compiled = 0, missed = 0;
        foreach (string line in recorded.Split('\n', StringSplitOptions.RemoveEmptyEntries))
        {
            string[] words = line.Split('\t');
            Type? type = TryMake(() => new TypeText(words[0]).Read());
            MethodBase[] methods = type == null ? [] : [.. type.GetMethods(Everything), .. type.GetConstructors(Everything)];
            foreach (string word in words[1..])
            {
                if (TryMake(() => CompileOne(type!, methods, word)) is null or "") missed++;
                else compiled++;
            }
        }
        Log.Info($"[CodeWarmup] {compiled} methods in {Time.Real - startedAt:F2}s; {missed} are not there.");
        return (compiled, missed);
    }

    /// <summary>
    /// What comparing and writing an enum's values takes, for each of the game's own. It cannot be recorded: the runtime's compiler calls all
    /// of them plain numbers, though it makes each its own code.
    /// </summary>
    internal static string EnumLines() => string.Concat(
        from assembly in new[] { typeof(Time).Assembly, typeof(CodeWarmup).Assembly }
        from type in assembly.GetTypes()
        where type.IsEnum && !type.ContainsGenericParameters
        let name = type.FullName
        select $"System.Collections.Generic.EqualityComparer`1[{name}]\t.cctor\t.ctor\tget_Default\n"
            + $"System.Collections.Generic.EnumEqualityComparer`1[{name}]\t.ctor\tEquals\n"
            + $"System.Runtime.CompilerServices.RuntimeHelpers\tEnumEquals[{name}]\n"
            + $"System.Runtime.CompilerServices.DefaultInterpolatedStringHandler\tAppendFormatted[{name}]\n"
            + $"System.Enum\tTryFormatUnconstrained[{name}]\n");

    static void CompileRecorded()
    {
        // Where a card draws, processors are free. One that has to wait would keep the game waiting too, whenever memory is tidied.
        if (Graphics.IsSoftware) Leisure.Take();
        if (Assets.Load<DataAsset>(Path) is { } recorded) Compile(recorded.Text);
        Compile(EnumLines());
    }

    // Answers the method's name, or "" if the type has none such.
    static string CompileOne(Type type, MethodBase[] methods, string text)
    {
        string name = text.Split('[')[0], found = "";
        foreach (MethodBase method in methods.Where(method => method.Name == name))
        {
            Type[] open = method.IsGenericMethodDefinition ? method.GetGenericArguments() : [];
            if (open.Length > 0 != text.Contains('[')) continue;
            Type[] arguments = open.Length > 0 ? new TypeText(text[name.Length..]).ReadArguments(open) : [];
            if (arguments.Length != open.Length) continue;
            // Without an address, the runtime passes over those that stand for an interface's.
            if (open.Length == 0) method.MethodHandle.GetFunctionPointer();
            RuntimeHelpers.PrepareMethod(method.MethodHandle, [.. type.GenericTypeArguments.Concat(arguments).Select(argument => argument.TypeHandle)]);
            found = name;
        }
        return found;
    }

    // The runtime has many ways to refuse, and none may end the game: what is missed here is compiled when it is needed.
    static T? TryMake<T>(Func<T> make) where T : class
    {
        try
        {
            return make();
        }
        catch (Exception)
        {
            return null;
        }
    }
}
