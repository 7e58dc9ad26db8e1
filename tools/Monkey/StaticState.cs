using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Vantor.App;

namespace Vantor.Tools;

/// <summary>Every static number, flag and text of the game, and the size of every static collection: what a reset has to put back.</summary>
public static partial class StaticState
{
    const BindingFlags Own = BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;

    /// <summary>Without tables that are only made when they are first asked for.</summary>
    public static Dictionary<string, string> Read()
    {
        Type[] types = [.. ((Assembly[])[typeof(GameLoop).Assembly, typeof(GameStartup).Assembly]).SelectMany(assembly => assembly.GetTypes())
            .Where(type => !type.ContainsGenericParameters && !type.IsDefined(typeof(CompilerGeneratedAttribute)))];
        // Some then begin to listen to others.
        foreach (Type type in types) RuntimeHelpers.RunClassConstructor(type.TypeHandle);
        return types.SelectMany(type => type.GetFields(Own)).Where(field => !field.IsLiteral && !field.FieldType.IsPointer && !IsScratch(field))
            .Select(field => (Name: $"{field.DeclaringType.Name}.{field.Name}", Value: field.GetValue(null), Type: field.FieldType))
            .Where(field => (field.Value != null || !field.Type.IsArray) && !MayStay.IsMatch(field.Name))
            .ToDictionary(field => field.Name, field => Describe(field.Value));
    }

    /// <summary>What the driver and the disk have told, what is made from assets alone, and numbers that only ever have to be new.</summary>
    [GeneratedRegex("""
        ^(Assets|Authoring|StoredTypes|Preferences|Folders|PageStream|NativeHeap|Scheduler|Time|Screen|Entity|Graphics|Gpu|GpuProgram|GpuTexture|KeptFences
        |SeenTriangles|StillView|Texture|ShaderId|PropertyBlock|GlowAtlas|SpoilerSeat|ExhaustExitHoles|VehicleLightFlareManager|DeviceCapabilityService
        |GeodesicDecalGenerator|CodeWarmup|BoosterClock|FolderDialog|HudText|RouteRibbonBuilder)\.
        |Frame|Version|Serial|Stamp|BuildCount|ApplyCount|Buffer|Scratch|WearMasks|CoveredMoves|PaintFinishOptions|Receipts|offered|cullCameraCount|Resetting
        """, RegexOptions.IgnorePatternWhitespace)]
    private static partial Regex MayStay { get; }

    // A list of numbers is kept only so that no frame has to make it anew.
    static bool IsScratch(FieldInfo field) => field.FieldType.Name == "ConditionalWeakTable`2"
        || (field.FieldType.Name == "List`1" && field.FieldType.GenericTypeArguments[0].IsValueType);

    static string Describe(object value) => value switch
    {
        Delegate handlers => $"{handlers.GetInvocationList().Length} handlers",
        string or ValueType => $"{value}",
        IEnumerable things when value is not Asset => $"{things.Cast<object>().Count()} items",
        _ => "",
    };
}
