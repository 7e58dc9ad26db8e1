using System.Reflection;

namespace Vantor.UI.Framework;

/// <summary>Names the template of a screen whose class does not follow the rule.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ScreenPrefabAttribute(string prefabName) : Attribute
{
    public string PrefabName { get; } = prefabName;
}

/// <summary>Where the template of a screen lies: under its class's name without "View" or "Controller".</summary>
public static class ScreenPrefabs
{
    public const string ResourceFolder = "UI/Menu/Screens/";

    public static string? NameFor(Type screenType)
    {
        if (screenType == null) return null;
        if (screenType.GetCustomAttribute<ScreenPrefabAttribute>()?.PrefabName is { Length: > 0 } given) return given;
        string name = screenType.Name;
        string ending = Array.Find(["View", "Controller"], ending => name.EndsWith(ending, StringComparison.Ordinal)) ?? "";
        return name[..^ending.Length];
    }

    public static string PathFor(Type screenType) => ResourceFolder + NameFor(screenType);
}
