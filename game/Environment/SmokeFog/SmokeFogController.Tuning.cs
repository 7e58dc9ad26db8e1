/*
 * Reads and writes single fields of the mist settings through reflection, with values given as
 * plain numbers. IsTunable tells which field types qualify, ComponentIndex turns a suffix into an
 * index, TryWriteField stores the number and FormatValue makes it readable.
 */
using System.Globalization;
using System.Reflection;

namespace Vantor.Environment;

// For a makers' tool that changes the mist by the names of its settings while it is seen.
public sealed partial class SmokeFogController
{
    public static bool IsTunable(FieldInfo field) =>
        field.FieldType == typeof(float) || field.FieldType == typeof(int) || field.FieldType == typeof(bool)
            || field.FieldType == typeof(Vector2) || field.FieldType == typeof(Color);

    /// <summary>The number of a component such as "x" or "a"; -1 for anything else.</summary>
    public static int ComponentIndex(string suffix) => suffix?.ToLowerInvariant() switch
    {
        "x" or "r" => 0,
        "y" or "g" => 1,
        "z" or "b" => 2,
        "w" or "a" => 3,
        _ => -1,
    };

    /// <param name="component">-1 for the whole of a single value.</param>
    public static bool TryWriteField(SmokeFogSettings settings, FieldInfo field, int component, float value)
    {
        // The type of the present value picks the branch. Only the field is written: Version and
        // the dirty flag stay as they are, so a setting that is not read every frame shows only
        // after MarkChanged or ApplyTuning.
        object? now = field.GetValue(settings);
        if (now is Vector2 pair)
        {
            if (component is not (0 or 1))
                return Refuse($"[SmokeFog] '{field.Name}' is a Vector2: address a component, e.g. '{field.Name}.x'.");
            // The pair is an unboxed copy, so it has to be set back into the field.
            pair[component] = value;
            field.SetValue(settings, pair);
        }
        else if (now is Color colour)
        {
            if (component is < 0 or > 3)
                return Refuse($"[SmokeFog] '{field.Name}' is a Color: address a channel, e.g. '{field.Name}.a'.");
            // Goes through a Vector4 to reach a channel by its index: 3 changes only the alpha.
            Vector4 channels = colour;
            channels[component] = value;
            field.SetValue(settings, (Color)channels);
        }
        else if (component >= 0) return Refuse($"[SmokeFog] '{field.Name}' is a single value: drop the component suffix.");
        else if (now is float) field.SetValue(settings, value);
        else if (now is int) field.SetValue(settings, Maths.RoundToInt(value));
        else if (now is bool) field.SetValue(settings, value > 0.5f);
        return true;
    }

    /// <summary>
    /// The invariant culture keeps the decimal point on every machine, and needless zeros are
    /// dropped: 14 gives "14" and the default bank size "(55, 130)".
    /// </summary>
    public static string FormatValue(object value) => value switch
    {
        null => "null",
        float number => number.ToString("0.###", CultureInfo.InvariantCulture),
        Vector2 pair => string.Create(CultureInfo.InvariantCulture, $"({pair.X:0.###}, {pair.Y:0.###})"),
        Color colour => string.Create(CultureInfo.InvariantCulture, $"({colour.R:0.##}, {colour.G:0.##}, {colour.B:0.##}, a {colour.A:0.##})"),
        _ => value.ToString() ?? "null",
    };

    /// <summary>
    /// Gives back false so that a caller can warn and leave in one statement.
    /// </summary>
    static bool Refuse(string message)
    {
        Log.Warning(message);
        return false;
    }
}
